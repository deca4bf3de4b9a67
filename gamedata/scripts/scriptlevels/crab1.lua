function crab1_multilevelscript()
    wait(0.5)
    showTip("crab1title", "crab1tip")
end
