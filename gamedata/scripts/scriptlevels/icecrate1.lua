-- An arrow draws the leap onto the first floe until one of its crates is eaten.
function icecrate1_multilevelscript()
    wait(0.5)
    showBoostTip("icecrate1title", "icecrate1tip")
    createTutArrow("leap", "leap")
    waitUntil(function() return not (entityIsAlive("first1") and entityIsAlive("first2") and entityIsAlive("first3")) end)
    removeTutArrow("leap")
end
