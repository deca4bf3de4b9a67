function attackhelicopter1_multilevelscript()
    wait(0.5)
    showTip("attackhelicopter1title", "attackhelicopter1tip")
end
