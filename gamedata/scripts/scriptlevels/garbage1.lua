function garbage1_multilevelscript()
    wait(0.5)
    showTip("garbage1title", "garbage1tip")
end
