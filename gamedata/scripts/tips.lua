-- Tips. A level names the function that shows its first tip; level scripts may show more.

-- Pauses play and shows a tip. Title and text are keys of the string table, in which %1% stands for
-- the first player's creature. The picture is optional.
function showTip(titleKey, textKey, picture)
    clearTipVars()
    setTipTitle(getString(titleKey))
    setTipText(getString(textKey, getPlayerAnimalName()))
    setTipImage(picture)
    activateTipWindow()
end

local boostTips = {
    mousekeyboard = "mouseboosttip",
    accelerometer = "tiltboosttip",
    joystick = "virtualjoystickboosttip",
    physicaljoystick = "physicaljoystickboosttip",
}

-- The game calls this when a level needs boosting and the players have not been doing it.
function boostTip()
    local tip = getNumPlayers() == 1 and boostTips[getEffectiveControlMethod()]
    showTip("boosttitle", tip or "boostmultitip")
end

local steeringTips = {
    accelerometer = "tiltsteeringtip",
    joystick = "joysticksteeringtip",
    physicaljoystick = "padsteeringtip",
    trackpad = "trackpadsteeringtip",
}

function showSteeringTip()
    if getNumPlayers() > 1 then
        showTip("steeringtitle", "twosteeringtip")
    else
        showTip("steeringtitle", steeringTips[getEffectiveControlMethod()] or "touchsteeringtip")
    end
end
