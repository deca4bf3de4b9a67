function flying3_multilevelscript()
    setAllowAirControl(true)
    wait(0.5)
    showTip("flying3title", "flying3tip")
end
