function lifeguard1_multilevelscript()
    wait(0.5)
    showTip("lifeguard1title", "lifeguard1tip")
end
