-- The angler tells one line of his tale in each sub-level, also in a game that was resumed there.
function fisherman1_multilevelscript()
    while true do
        wait(1)
        local part = getCurrentLevelName()
        showTip("fisherman1title", part .. "tale")
        waitUntil(function() return getCurrentLevelName() ~= part end)
    end
end
