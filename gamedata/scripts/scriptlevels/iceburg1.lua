function iceburg1_multilevelscript()
    wait(0.5)
    showTip("iceburg1title", "iceburg1tip")
end
