function treasure1_multilevelscript()
    wait(0.5)
    showTip("treasure1title", "treasure1tip")
end
