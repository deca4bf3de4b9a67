function mermaid1_multilevelscript()
    waitForSubLevel("mermaid1c")
    wait(1.5)
    showTip("mermaid1title", "mermaid1tip")
end
