function frog1_multilevelscript()
    wait(0.5)
    showTip("frog1title", "frog1tip")
end
