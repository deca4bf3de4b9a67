-- The comics before and after Hopscotch's chapter.

function comic_hopscotch_start()
    createOpeningComic("hopscotch_start", {
        { "comicspare", 1, 52, 30, 318, 120 },
        { "comicdry", 1, 568, 290, 764, 346 },
        { "comicplan", 2, 36, 24, 452, 120 },
        { "comicfar", 3, 72, 60, 298, 148 },
        { "comicno", 3, 462, 130, 548, 188 },
        { "comicplate", 3, 702, 50, 968, 138 },
    })
end

function comic_hopscotch_end()
    createStoryComic("hopscotch_end", {
        { "comicjumped", 1, 32, 20, 338, 104 },
        { "comicnobody", 1, 558, 280, 764, 336 },
        { "comicmackerel", 2, 32, 504, 488, 560 },
        { "comicmindme", 2, 312, 130, 508, 188 },
        { "comiccaptain", 3, 242, 262, 558, 346 },
        { "comicdiving", 3, 917, 250, 1058, 306 },
    })
end
