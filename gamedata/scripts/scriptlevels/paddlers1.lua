function paddlers1_multilevelscript()
    wait(0.5)
    showTip("paddlers1title", "paddlers1tip")
end
