function anemone2_multilevelscript()
    wait(0.5)
    showTip("anemone2title", "anemone2tip")
end
