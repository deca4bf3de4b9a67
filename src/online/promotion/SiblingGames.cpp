/*
 * Answers which sibling games exist, how their resources are called and which of them shouldn't be
 * promoted. A type number leads through find to a row of a fixed table, and the row's code is
 * built into the keys for texts, screenshots and settings. Installation checks go from an edition
 * to its store identifier and then to the system.
 */
#include "online/promotion/SiblingGames.h"

#include "gui/widgets/Dialog.h"
#include "host/Device.h"
#include "platform/KSysAndroid.h"

namespace {

// The position is the type number minus 1, so reordering the rows changes which game a type means.
// The number must match the talking lines that exist as texts.
const SiblingGame games[] = {{"qv1", 3}, {"qv2", 3}, {"pw", 2}};

bool isInstalled(const std::string& edition)
{
    const std::string& identifier = host::device::setting("storeid." + edition);
    return !identifier.empty() && KSysAndroid::isAppInstalled(identifier);
}

}

const SiblingGame* SiblingGame::find(int type)
{
    return type >= 1 && type <= std::ssize(games) ? &games[type - 1] : nullptr;
}

std::string SiblingGame::getTitle() const
{
    return BGUI::localText("title" + code);
}

std::string SiblingGame::getTalkingLine(int number) const
{
    return BGUI::localText("talking" + code + "_" + std::to_string(number));
}

std::string SiblingGame::getScreenshotName(int number) const
{
    return "screen_" + code + "_" + std::to_string(number);
}

const std::string& SiblingGame::getStorePage() const
{
    return host::device::setting("store." + code);
}

bool qv1fullInstalled()
{
    return isInstalled("qv1");
}

bool qv1liteInstalled()
{
    return isInstalled("qv1lite");
}

bool qv2fullInstalled()
{
    return isInstalled("qv2");
}

bool pindlewickInstalled()
{
    return isInstalled("pw");
}

InstalledProducts getProductsNotToPromote()
{
    // Dereferences without a test, which holds only for types 1 to 3, the rows of the table.
    const auto hasNoPage = [](int type) { return SiblingGame::find(type)->getStorePage().empty(); };
    return {.qv1full = hasNoPage(1) || qv1fullInstalled(),
            .qv1lite = qv1liteInstalled(),
            .qv2full = hasNoPage(2) || qv2fullInstalled(),
            .pindlewick = hasNoPage(3) || pindlewickInstalled()};
}
