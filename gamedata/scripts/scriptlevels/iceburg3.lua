function iceburg3_multilevelscript()
    removeFrom(hardest, "walrus1")
    wait(0.5)
    showTip("iceburg3title", "iceburg3tip")
end
