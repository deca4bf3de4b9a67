/*
 * Keeps arrows by name until they have faded out. Removal only starts the fade; update moves every
 * arrow on and then erases those that are done.
 */
#include "play/hud/TutArrowEngine.h"

void TutArrowEngine::createTutArrow(const std::string& name, std::shared_ptr<ElementPath> path)
{
    if (!path)
        return;

    // Without this the arrow would keep its opacity and its points. A fresh one fades in from
    // nothing.
    arrows.erase(name);
    layTutArrow(name, std::move(path));
}

void TutArrowEngine::layTutArrow(const std::string& name, std::shared_ptr<ElementPath> path,
                                 std::optional<int> player)
{
    TutArrow& arrow = arrows[name];
    arrow.setPath(std::move(path));
    arrow.setPlayer(player);
    // A new arrow needs this too: it starts out as done, and the next update would erase it.
    arrow.fadeIn();
}

void TutArrowEngine::removeTutArrow(const std::string& name)
{
    if (const auto found = arrows.find(name); found != arrows.end())
        found->second.fadeOut();
}

void TutArrowEngine::addTutArrowPoint(const std::string& name, const BGUI::Vector2d& point)
{
    if (const auto found = arrows.find(name); found != arrows.end())
        found->second.addPoint(point);
}

void TutArrowEngine::update()
{
    for (auto& [name, arrow] : arrows)
        arrow.update();
    std::erase_if(arrows, [](const auto& entry) { return entry.second.isDone(); });
}

void TutArrowEngine::draw(const SpriteToScreen& mapping, int player)
{
    for (auto& [name, arrow] : arrows)
        if (arrow.isSeenBy(player))
            arrow.draw(mapping);
}
