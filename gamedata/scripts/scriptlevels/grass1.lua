function grass1_multilevelscript()
    wait(0.5)
    showTip("grass1title", "grass1tip")
end
