-- Music. A level names the function that lists the songs it may play.

function levelmusic_default()
    for _, song in ipairs { "redcat", "meditation", "muito", "fourleaf", "outin" } do
        addAllowedSong(song)
    end
end
