function coconut2a_levelscript()
    addScriptedEntityEmitting("coconuts", 1500)
end

function coconut2_multilevelscript()
    setAllowAirControl(true)
    wait(0.5)
    showTip("coconut2title", "coconut2tip")
end
