-- Tips. A level names the function that shows its first tip; level scripts may show more.

local function openTip(titleKey, text, picture)
    clearTipVars()
    setTipTitle(getString(titleKey))
    setTipText(text)
    setTipImage(picture)
    activateTipWindow()
end

local shownTips = {} -- by their texts

-- A tip stops play, so a player who tries a level again doesn't get it again. Only a new start of the
-- game forgets what was shown.
local function openTipOnce(titleKey, text, picture)
    if not shownTips[text] then
        shownTips[text] = true
        openTip(titleKey, text, picture)
    end
end

local function isSomebodyInTheAir()
    for _, player in ipairs(playerNames()) do
        if not isEntityUnderwater(player) then return true end
    end
    return false
end

-- A tip in the middle of a leap would spoil it. Whoever stays up for longer is stranded or flies, and gets the
-- tip there. At the very beginning nobody leaps yet, but some start on land. When two scripts show a tip at once,
-- the second comes after the first has left the screen.
local function waitForLanding()
    if not coroutine.isyieldable() then return end
    local longestLeap = getSubLevelTime() == 0 and 0 or 3
    local latest = getLevelTime() + longestLeap
    waitUntil(function()
        local isLeapOver = not isSomebodyInTheAir() or getLevelTime() >= latest
        return isLeapOver and not isTipWindowVisible()
    end)
end

-- Pauses play and shows a tip for the first time. Title and text are keys of the string table, in which
-- %1% stands for the first player's creature. The picture is optional.
function showTip(titleKey, textKey, picture)
    waitForLanding()
    openTipOnce(titleKey, getString(textKey, getPlayerAnimalName()), picture)
end

local waysToBoost = {
    mousekeyboard = "mouseboosttip",
    accelerometer = "tiltboosttip",
    joystick = "virtualjoystickboosttip",
    physicaljoystick = "physicaljoystickboosttip",
    trackpad = "trackpadboosttip",
}

local function getBoostText(textKey)
    local howToBoost = getString(waysToBoost[getEffectiveControlMethod()] or "boostmultitip")
    return getString(textKey, getPlayerAnimalName()) .. "\n" .. howToBoost
end

-- The same for a tip that asks for speed. Its last line says how to boost with the control in use.
function showBoostTip(titleKey, textKey)
    waitForLanding()
    openTipOnce(titleKey, getBoostText(textKey))
end

-- The game calls this when a level needs boosting and the players have not been doing it, every time.
function boostTip()
    openTip("boosttitle", getBoostText("boosttip"))
end

local steeringTips = {
    accelerometer = "tiltsteeringtip",
    joystick = "joysticksteeringtip",
    physicaljoystick = "padsteeringtip",
    trackpad = "trackpadsteeringtip",
}

-- The tip of all levels that name no other: two players may begin with any of them.
function showTwoPlayersTip()
    if getNumPlayers() > 1 then showTip("steeringtitle", "twosteeringtip") end
end

function showSteeringTip()
    if getNumPlayers() > 1 then
        showTwoPlayersTip()
    else
        showTip("steeringtitle", steeringTips[getEffectiveControlMethod()] or "touchsteeringtip")
    end
end
