function fighterjet1_multilevelscript()
    wait(0.5)
    showTip("fighterjet1title", "fighterjet1tip")
end
