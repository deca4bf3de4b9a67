function anemone1_multilevelscript()
    wait(0.5)
    showTip("anemone1title", "anemone1tip")
end
