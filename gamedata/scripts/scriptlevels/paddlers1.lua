function paddlers1_multilevelscript()
    removeFrom(hardest, "pike")
    wait(0.5)
    showTip("paddlers1title", "paddlers1tip")
end
