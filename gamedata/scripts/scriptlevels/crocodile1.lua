function crocodile1_multilevelscript()
    wait(0.5)
    showTip("crocodile1title", "crocodile1tip")
end
