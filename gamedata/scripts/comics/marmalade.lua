-- The comics before and after Marmalade's chapter.

function comic_marmalade_start()
    createOpeningComic("marmalade_start", {
        { "comicbiscuit", 1, 32, 20, 508, 104 },
        { "comicwonder", 1, 142, 160, 428, 222 },
        { "comicmine", 2, 557, 30, 753, 120 },
        { "comicwater", 3, 162, 90, 478, 152 },
        { "comicmouth", 3, 682, 70, 1028, 140 },
    })
end

function comic_marmalade_end()
    createStoryComic("marmalade_end", {
        { "comicbay", 1, 382, 20, 758, 104 },
        { "comicdoit", 1, 552, 200, 764, 258 },
        { "comicgetit", 2, 492, 60, 738, 122 },
        { "comicnose", 2, 642, 356, 768, 436 },
        { "comicweather", 3, 772, 262, 1018, 346 },
    })
end
