function salmon2_multilevelscript()
    wait(0.5)
    showTip("salmon2title", "salmon2tip")
end
