function moby1_multilevelscript()
    wait(0.5)
    showTip("moby1title", "moby1tip")
end
