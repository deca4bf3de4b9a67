function mermaid1_multilevelscript()
    wait(0.5)
    showTip("mermaid1title", "mermaid1tip")
end
