function iceburg2_multilevelscript()
    wait(0.5)
    showTip("iceburg2title", "iceburg2tip")
end
