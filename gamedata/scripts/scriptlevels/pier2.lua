function pier2_multilevelscript()
    wait(0.5)
    showTip("pier2title", "pier2tip")
end
