function ducky1_multilevelscript()
    wait(0.5)
    showTip("ducky1title", "ducky1tip")
end
