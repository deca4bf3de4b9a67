function garbage1_multilevelscript()
    wait(0.5)
    if getCurrentLevelName() == "garbage1c" then return end -- whoever continues there finds clear water
    showTip("garbage1title", "garbage1tip")
end
