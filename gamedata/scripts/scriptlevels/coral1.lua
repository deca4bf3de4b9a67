function coral1_multilevelscript()
    wait(0.5)
    showTip("coral1title", "coral1tip")
end
