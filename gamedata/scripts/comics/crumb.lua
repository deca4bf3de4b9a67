-- The comics before and after Crumb's chapter.

function comic_crumb_start()
    createOpeningComic("crumb_start", {
        { "comicstale", 1, 36, 60, 362, 122 },
        { "comicnever", 1, 512, 110, 748, 172 },
        { "comicturn", 2, 302, 60, 428, 116 },
        { "comicwho", 2, 482, 170, 688, 230 },
        { "comicunder", 3, 672, 40, 1058, 132 },
        { "comicnapkin", 3, 832, 210, 1038, 294 },
    })
end

function comic_crumb_end()
    createStoryComic("crumb_end", {
        { "comicworld", 1, 32, 20, 428, 74 },
        { "comicbigger", 1, 542, 214, 748, 298 },
        { "comicsmaller", 1, 142, 508, 488, 564 },
        { "comicow", 2, 482, 500, 558, 554 },
        { "comicsalt", 3, 102, 240, 258, 296 },
        { "comicsaltoo", 3, 652, 246, 838, 302 },
        { "comicsaltthree", 3, 392, 380, 472, 432 },
        { "comicsea", 3, 892, 150, 1048, 234 },
        { "comicnights", 3, 32, 20, 338, 104 },
    })
end
