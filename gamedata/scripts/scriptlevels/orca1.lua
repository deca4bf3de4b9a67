function orca1_multilevelscript()
    wait(0.5)
    showTip("orca1title", "orca1tip")
end
