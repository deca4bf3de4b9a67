-- Comics. A level names the functions that build the pages shown before and after it.

-- Where the two pages of pictures/comics/common.svg put their three panels.
local tabletPage = { suffix = "_ipad", scale = 0.628, { 10, 12 }, { 518, 12 }, { 170, 390 } }
local phonePage = { suffix = "_iphone", scale = 1, { 12, 14 }, { 820, 14 }, { 1628, 14 } }

-- The points of a phone's page that come to rest in the middle of the screen. On a wide phone the
-- button passes two of them at a time, so the second panel has two.
local function phoneStops()
    local halfView = math.min(getWidth() - 30, 1106) / 2
    return { halfView, 1259, 1260, 2730 - halfView }
end

-- Queues the page of pictures/comics/NAME.svg. Each text is a key of the string table, the number of
-- its panel, and the left, top, right and bottom of its balloon in that panel.
function createStoryComic(name, texts)
    local page = isIPad() and tabletPage or phonePage
    local comic = createComic("comic_" .. name .. page.suffix)

    for _, text in ipairs(texts) do
        local key, panel, left, top, right, bottom = table.unpack(text)
        local x, y = table.unpack(page[panel])
        addText(comic, getString(key), x + left * page.scale, y + top * page.scale,
                x + right * page.scale, y + bottom * page.scale)
    end
    for _, x in ipairs(phoneStops()) do
        addSnapPoint(comic, x, 320)
    end
end
