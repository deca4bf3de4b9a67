-- Comics. A level names the functions that build the pages shown before and after it.

-- Where the two pages of pictures/comics/common.svg put their three panels.
local tabletPage = { suffix = "_ipad", scale = 0.628, { 10, 12 }, { 518, 12 }, { 170, 390 } }
local phonePage = { suffix = "_iphone", scale = 1, { 12, 14 }, { 820, 14 }, { 1628, 14 } }

-- Queues the page of pictures/comics/NAME.svg. Each text is a key of the string table, the number of
-- its panel, and the left, top, right and bottom of its balloon in that panel. On a phone the reader
-- drags the page sideways. It has no snap points, or "Skip" would stop at each of them.
function createStoryComic(name, texts)
    local page = isIPad() and tabletPage or phonePage
    local comic = createComic("comic_" .. name .. page.suffix)

    for _, text in ipairs(texts) do
        local key, panel, left, top, right, bottom = table.unpack(text)
        local x, y = table.unpack(page[panel])
        addText(comic, getString(key), x + left * page.scale, y + top * page.scale,
                x + right * page.scale, y + bottom * page.scale)
    end
end

-- The same for the comic before a level, but not for those who have just read it, and try again or continue in
-- the middle of the level.
function createOpeningComic(name, texts)
    if not isSameLevelAgain() and getLevelTime() == 0 then createStoryComic(name, texts) end
end
