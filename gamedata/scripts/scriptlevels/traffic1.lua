-- Steering in the air lets a player wriggle off a destroyer's deck.
function traffic1_multilevelscript()
    setAllowAirControl(true)
end
