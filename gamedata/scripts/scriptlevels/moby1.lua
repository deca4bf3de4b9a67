function moby1_multilevelscript()
    wait(0.5)
    local isInDaylight = getCurrentLevelName() == "moby1c" -- where some continue
    showTip("moby1title", isInDaylight and "moby1uptip" or "moby1tip")
end
