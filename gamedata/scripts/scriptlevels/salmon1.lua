function salmon1_multilevelscript()
    wait(0.5)
    showTip("salmon1title", "salmon1tip")
end
