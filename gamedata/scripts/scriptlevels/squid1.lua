function squid1_multilevelscript()
    wait(0.5)
    showTip("squid1title", "squid1tip")
end
