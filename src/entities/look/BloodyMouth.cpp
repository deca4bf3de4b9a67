/*
 * Turns the blood area from meals into smears of varying opacity on the mouth's bones. update lets
 * the opacity follow the stored area and washes area off under water; boneJustDrawn, meant to run
 * right after a link's picture is drawn, uses that opacity. The setters look the cells up once and
 * keep the pointers.
 */
#include "entities/look/BloodyMouth.h"

#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/look/Cells.h"
#include "graphics/skeleton/ImageBoneLinkState.h"
#include "graphics/skeleton/SkeletonBoneState.h"
#include "profile/Options.h"

#include <algorithm>

namespace {

const std::string& boneNameOf(const ImageBoneLinkState& link)
{
    return link.getBoneState().getBone().getName();
}

}

void BloodyMouth::setTopAndBottom(const std::string& topBone, const std::string& bottomBone,
                                  const std::string& topCellName, const std::string& bottomCellName)
{
    top = {topBone, topBone, findCell(topCellName)};
    bottom = {bottomBone, bottomBone, findCell(bottomCellName)};
}

void BloodyMouth::addPiece(const std::string& drawAfterBone, const std::string& positionBone,
                           const std::string& cellName)
{
    pieces.push_back({drawAfterBone, positionBone, findCell(cellName)});
}

void BloodyMouth::update(const ElementEntity& entity)
{
    constexpr double fadeRate = 5;           // of the opacity, a second
    constexpr double fastestWashSpeed = 500; // sprite units a second
    const double dt = BGUI::Timer::dt;
    const double fullSmear = 0.2 * entity.getActualArea();

    // The store may exceed a full smear: with an actual area of 1000 the smear is full at 200 and
    // the store ends at 500, so after a big meal washing doesn't show at once.
    bloodArea = std::clamp(bloodArea, 0.0, 0.5 * entity.getActualArea());
    const double target = std::min(bloodArea / fullSmear, 1.0);
    bloodiness += std::clamp(target - bloodiness, -fadeRate * dt, fadeRate * dt);

    if (entity.isUnderwater()) {
        const double current = std::min(entity.getVel().getR() / fastestWashSpeed, 1.0);
        // At rest a fifth of a full smear goes each second, so a full one lasts 5 seconds; at
        // fastestWashSpeed or above it lasts half a second.
        bloodArea = std::max(bloodArea - fullSmear * (0.2 + 1.8 * current) * dt, 0.0);
    }
}

void BloodyMouth::boneJustDrawn(const std::vector<ImageBoneLinkState*>& links,
                                const BGUI::Matrix2df& entityToScreen,
                                const ImageBoneLinkState& link, float opacity) const
{
    if (bloodiness <= 0 || !Options::instance().isBloodOn())
        return;

    const float alpha = static_cast<float>(bloodiness) * opacity;
    const std::string& bone = boneNameOf(link);
    if (bone == top.drawAfterBone)
        link.drawCellFromBone(entityToScreen, top.cell, alpha);
    else if (bone == bottom.drawAfterBone)
        link.drawCellFromBone(entityToScreen, bottom.cell, alpha);

    for (const BloodyMouthPart& piece : pieces) {
        if (piece.drawAfterBone != bone)
            continue;
        // A piece that moves with the bone just drawn goes on this link alone, as the bone's other
        // links get their own call.
        for (const ImageBoneLinkState* place : links)
            if (piece.positionBone == bone ? place == &link
                                           : boneNameOf(*place) == piece.positionBone)
                place->drawCellFromBone(entityToScreen, piece.cell, alpha);
    }
}
