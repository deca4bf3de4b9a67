function moby1_multilevelscript()
    wait(0.5)
    local isAtFoot = getCurrentLevelName() == "moby1a" -- others continue farther up
    showTip("moby1title", isAtFoot and "moby1tip" or "moby1uptip")
end
