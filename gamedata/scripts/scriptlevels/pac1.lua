function pac1_multilevelscript()
    wait(0.5)
    showTip("pac1title", "pac1tip")
end
