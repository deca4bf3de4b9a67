-- Hints for the pilot are described in gamedata/levels/README.md.

-- The child on the jetty is out of reach.
hints.sink1a = { ignore = { "kid_sink1" } }
