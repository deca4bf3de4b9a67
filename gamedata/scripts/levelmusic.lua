-- Music. A level names the function that lists the songs it may play.

local function allow(...)
    for _, song in ipairs { ... } do
        addAllowedSong(song)
    end
end

function levelmusic_default() allow("redcat", "meditation", "muito", "fourleaf", "outin") end
function levelmusic_sunny() allow("muito", "redcat", "fourleaf") end
function levelmusic_chase() allow("redcat", "outin") end
function levelmusic_sailors() allow("fourleaf", "outin") end
function levelmusic_deep() allow("meditation", "muito") end
