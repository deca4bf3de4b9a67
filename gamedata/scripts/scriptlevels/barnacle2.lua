function barnacle2_multilevelscript()
    wait(0.5)
    showTip("barnacle2title", "barnacle2tip")
end
