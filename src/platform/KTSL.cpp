/*
 * Builds the platform objects behind one shared check, the renderer recorded by the window
 * factory. That record starts at -1, so the other factories give null until a window has been
 * created. The caller owns what it gets.
 */
#include "platform/KTSL.h"

#include "platform/KMiscTools.h"
#include "platform/KWindowStage.h"
#include "platform/drawing/KBatch.h"
#include "platform/drawing/KGraphicStage.h"
#include "platform/drawing/KPixelShader.h"
#include "platform/drawing/KVertexListStage.h"

std::unique_ptr<KWindow> KTSL::createKWindow(Erenderer wanted, bool)
{
    // A renderer that isn't known leaves the recorded one as it was.
    if (wanted != rendererStage)
        return nullptr;

    renderer = wanted;
    return std::make_unique<KWindowStage>();
}

std::unique_ptr<KGraphic> KTSL::createKGraphic()
{
    return renderer == rendererStage ? std::make_unique<KGraphicStage>() : nullptr;
}

std::unique_ptr<KVertexList> KTSL::createKVertexList()
{
    return renderer == rendererStage ? std::make_unique<KVertexListStage>() : nullptr;
}

std::unique_ptr<KBatch> KTSL::createKBatch()
{
    return renderer == rendererStage ? std::make_unique<KBatch>() : nullptr;
}

std::unique_ptr<KPixelShader> KTSL::createKPixelShader()
{
    return renderer == rendererStage ? std::make_unique<KPixelShader>() : nullptr;
}

void KTSL::cleanup()
{
    KMiscTools::cleanup();
}

std::string KTSL::getIPad3VersionFileName(const std::string& path)
{
    // Splits after the last slash of either kind: "art/sky.png" becomes "art/ipad3res_sky.png",
    // and a bare "sky.png" becomes "ipad3res_sky.png".
    const std::size_t separator = path.find_last_of("/\\");
    const std::size_t name = separator == std::string::npos ? 0 : separator + 1;
    return path.substr(0, name) + "ipad3res_" + path.substr(name);
}
