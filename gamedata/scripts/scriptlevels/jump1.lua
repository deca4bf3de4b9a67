-- An arrow draws the first leap until the first gull is caught.
function jump1_multilevelscript()
    wait(0.5)
    showBoostTip("jump1title", "jump1tip")
    createTutArrow("leap", "leap")
    waitUntil(function() return not entityIsAlive("gull1") end)
    removeTutArrow("leap")
end
