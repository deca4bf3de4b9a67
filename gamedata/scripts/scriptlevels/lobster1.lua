function lobster1_multilevelscript()
    wait(0.5)
    showTip("lobster1title", "lobster1tip")
end
