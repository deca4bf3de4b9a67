function mines1_multilevelscript()
    wait(0.5)
    showTip("mines1title", "mines1tip")
end
