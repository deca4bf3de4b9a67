function jellyfish1_multilevelscript()
    wait(0.5)
    showTip("jellyfish1title", "jellyfish1tip")
end
