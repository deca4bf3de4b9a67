-- Crumb and the Moon.

-- There are no bubbles inside the rock, nor beyond it.
function plankton1p_levelscript()
    setDrawAirParticles(false)
end

-- Crumb bursts out under the world.
function plankton1q_levelscript()
    createEarthExplosion(0, 1500)
end
