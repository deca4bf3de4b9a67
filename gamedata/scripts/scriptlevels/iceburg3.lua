function iceburg3_multilevelscript()
    wait(0.5)
    showTip("iceburg3title", "iceburg3tip")
end
