function aircraftcarrier1_multilevelscript()
    wait(0.5)
    showTip("aircraftcarrier1title", "aircraftcarrier1tip")
end
