function pac2_multilevelscript()
    wait(0.5)
    showTip("pac2title", "pac2tip")
end
