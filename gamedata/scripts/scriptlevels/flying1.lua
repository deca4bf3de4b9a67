function flying1_multilevelscript()
    setAllowAirControl(true)
    wait(0.5)
    showTip("flying1title", "flying1tip")
end
