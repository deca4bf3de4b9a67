function octopus1_multilevelscript()
    wait(0.5)
    showTip("octopus1title", "octopus1tip")
end
