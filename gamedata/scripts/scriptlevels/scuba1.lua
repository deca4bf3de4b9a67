function scuba1_multilevelscript()
    wait(0.5)
    showTip("scuba1title", "scuba1tip")
end
