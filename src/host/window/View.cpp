#include "host/window/View.h"

#include "host/Device.h"
#include "host/Log.h"
#include "host/drawing/RenderTarget.h"
#include "host/window/CancelledFingers.h"
#include "host/window/Visibility.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <GLES3/gl3.h>
#include <SDL.h>
#include <SDL_opengles2.h>
#include <SDL_syswm.h>
#include <unistd.h>
#include <wayland-client.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <utility>
#include <vector>

namespace host {

struct View::Window {
    bool headless = false;
    bool isFullscreen = false;
    Size windowedSize;         // of the start, or to return to from the full screen
    bool wasMaximized = false; // before the full screen
    bool hasPlace = true; // false if no window manager knows where it was before the full screen
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    Visibility visibility;
    bool isShown = false;
    bool waitsForScreen = false;
    Size design; // empty: the frame's own size

    Size frameSize() const
    {
        Size size = windowedSize;
        if (window)
            SDL_GL_GetDrawableSize(window, &size.width, &size.height);
        return {std::max(size.width, 1), std::max(size.height, 1)};
    }

    bool open(const SurfaceAttributes& attributes);
    bool openOtherwise(const SurfaceAttributes& attributes); // when the usual way has failed
};

namespace {

constexpr Size headlessSize = {1280, 720};

// While no screen is connected, SDL crashes when it changes or destroys a window.
bool hasScreen()
{
    return SDL_GetNumVideoDisplays() > 0;
}

Size desktopSize()
{
    SDL_Rect desktop;
    return SDL_GetDisplayBounds(0, &desktop) == 0 ? Size{desktop.w, desktop.h} : headlessSize;
}

// Four fifths of the desktop's height. Play keeps the shape of this size, also if it starts on the full
// screen, so that is the desktop's: play then fills the full screen too.
Size usualWindowSize()
{
    constexpr float narrowest = 4.0f / 3, widest = 16.0f / 9;

    SDL_Rect free; // without the panels
    if (!device::hasDesktop() || SDL_GetDisplayUsableBounds(0, &free) != 0)
        return headlessSize;
    const Size desktop = desktopSize();
    const float shape = std::clamp(float(desktop.width) / float(desktop.height), narrowest, widest);
    const float height = std::min(float(free.h) * 0.8f, float(free.w) / shape);
    return {int(height * shape), int(height)};
}

// Where the design area lies in the frame, in pixels from the bottom left.
struct Placement {
    float x;
    float y;
    float width;
    float height;
    float scaleX; // pixels in a design point
    float scaleY;
};

Placement place(Size design, Size frame)
{
    const float scale = std::min(float(frame.width) / float(design.width),
                                 float(frame.height) / float(design.height));

    // The design's sides are whole numbers, so its shape is not quite the screen's. What that leaves over
    // is filled.
    const auto fit = [scale](int points, int pixels) {
        const float length = std::round(float(points) * scale);
        return float(pixels) - length <= std::max(scale, 1.0f) ? float(pixels) : length;
    };
    const float width = fit(design.width, frame.width), height = fit(design.height, frame.height);
    return {std::round((float(frame.width) - width) / 2),
            std::round((float(frame.height) - height) / 2),
            width,
            height,
            width / float(design.width),
            height / float(design.height)};
}

// False if the window's screen is known to show fewer frames than the game has. If the game waited for it, it
// would take the computer for a slow one, and do without some effects.
bool isFastEnough(SDL_Window* window)
{
    constexpr int fewestFrames = 59; // a second; many screens have a little less than 60

    SDL_DisplayMode mode;
    const bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 &&
                         mode.refresh_rate > 0;
    return !isKnown || mode.refresh_rate >= fewestFrames;
}

// Returns a function of Xlib, which SDL uses under X11; null where there is none.
template <class Function>
Function* xlib(const char* name)
{
    static void* const library = SDL_LoadObject("libX11.so.6");
    return library ? reinterpret_cast<Function*>(SDL_LoadFunction(library, name)) : nullptr;
}

// Xlib would end the program at a broken GLX, before another way can be tried.
void surviveXErrors()
{
    using Handler = int(void* display, void* error);
    Handler* const handler = [](void*, void*) {
        log(LogPriority::warning, "view", "the X server refused a request");
        return 0;
    };
    if (const auto setErrorHandler = xlib<Handler*(Handler*)>("XSetErrorHandler"))
        setErrorHandler(handler);
}

// Starts SDL's video anew, so that it loads the graphics driver again. Any driver of SDL's other than
// the last one might have no window.
void restartVideo(const std::string& driver)
{
    // An X server starts anew when its last client leaves, and refuses the next one meanwhile.
    const auto openDisplay = xlib<void*(const char* name)>("XOpenDisplay");
    const auto closeDisplay = xlib<int(void* display)>("XCloseDisplay");
    void* const connection = openDisplay ? openDisplay(nullptr) : nullptr;

    SDL_GL_UnloadLibrary();
    SDL_VideoInit(driver.c_str());
    if (connection)
        closeDisplay(connection);
}

// Returns the window manager's window that this one names; None if it names none or is gone itself.
Window findManager(Display* display, Window window)
{
    const auto findAtom = xlib<decltype(XInternAtom)>("XInternAtom");
    const auto getProperty = xlib<decltype(XGetWindowProperty)>("XGetWindowProperty");
    const auto release = xlib<decltype(XFree)>("XFree");

    Atom type;
    int format;
    unsigned long count, rest;
    unsigned char* value = nullptr;
    getProperty(display, window, findAtom(display, "_NET_SUPPORTING_WM_CHECK", false), 0, 1, false,
                XA_WINDOW, &type, &format, &count, &rest, &value);
    const Window manager = value && count == 1 ? *reinterpret_cast<Window*>(value) : None;
    if (value)
        release(value);
    return manager;
}

// The window manager's own window names itself. One that was killed is still named on the root window, but its
// own window is gone.
bool hasWindowManager(Display* display)
{
    const Window manager = findManager(display, DefaultRootWindow(display));
    return manager != None && findManager(display, manager) == manager;
}

// Under X11 the window manager makes the window as large as the screen. Without one, SDL takes the window for
// that large all the same. This does it then, and returns true.
bool fillScreen(SDL_Window* window)
{
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    SDL_Rect screen;
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11 ||
        SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &screen) != 0)
        return false;

    // The window's size can't tell whether there is a window manager: a busy one changes it only later, and Xwayland
    // rounds the screen's size.
    const auto& [display, id] = system.info.x11;
    if (hasWindowManager(display))
        return false;

    const auto moveResize = xlib<decltype(XMoveResizeWindow)>("XMoveResizeWindow");
    moveResize(display, id, screen.x, screen.y, unsigned(screen.w), unsigned(screen.h));
    return true;
}

// Runs the program from its beginning, since a graphics driver may keep the settings with which it was
// loaded. Returns only if that fails.
void restartProgram()
{
    std::ifstream commandLine("/proc/self/cmdline", std::ios::binary);
    std::vector<std::string> words;
    for (std::string word; std::getline(commandLine, word, '\0');)
        words.push_back(word);

    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);

    // The process is named after the path. A program that was replaced meanwhile has none.
    constexpr const char* self = "/proc/self/exe";
    std::error_code error;
    execv(std::filesystem::read_symlink(self, error).c_str(), arguments.data());
    execv(self, arguments.data());
}

}

bool View::Window::open(const SurfaceAttributes& attributes)
{
    const std::pair<SDL_GLattr, int> values[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, attributes.redBits},
        {SDL_GL_GREEN_SIZE, attributes.greenBits},
        {SDL_GL_BLUE_SIZE, attributes.blueBits},
        // Some drivers refuse a window with alpha bits, or let the desktop shine through it.
        {SDL_GL_ALPHA_SIZE, device::hasDesktop() ? 0 : attributes.alphaBits},
        {SDL_GL_DEPTH_SIZE, attributes.depthBits},
        {SDL_GL_STENCIL_SIZE, attributes.stencilBits},
        {SDL_GL_MULTISAMPLEBUFFERS, attributes.samples > 0},
        {SDL_GL_MULTISAMPLESAMPLES, attributes.samples},
    };
    for (const auto& [attribute, value] : values)
        SDL_GL_SetAttribute(attribute, value);

    const Size size = isFullscreen ? desktopSize() : windowedSize;
    window = SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width,
                              size.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE |
                                  (isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (window && !context)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    return context != nullptr;
}

// Under X11 the usual way, GLX, copies a frame to the window many times as fast as EGL does, but not every
// graphics driver offers OpenGL ES through it. Old graphics cards know no OpenGL ES 3 at all.
bool View::Window::openOtherwise(const SurfaceAttributes& attributes)
{
    constexpr const char* drawsByProcessor = "LIBGL_ALWAYS_SOFTWARE";

    if (!SDL_GetCurrentVideoDriver())
        return false;
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    restartVideo(SDL_GetCurrentVideoDriver());
    if (open(attributes))
        return true;

    const char* const tried = getenv(drawsByProcessor);
    if (tried && std::string_view(tried) == "1")
        return false;
    log(LogPriority::warning, "view",
        "the graphics card offers no OpenGL ES 3, so the processor draws");
    setenv(drawsByProcessor, "1", 1);
    unsetenv("MESA_GLES_VERSION_OVERRIDE"); // meant for the card
    restartProgram();
    return false;
}

// SDL's video system is never shut down: graphics drivers leak memory each time they are unloaded,
// and the process ends with its engine anyway.
View::View(bool headless, std::optional<Size> wantedSize, bool fullscreen)
    : window(std::make_unique<Window>())
{
    window->headless = headless;
    if (headless)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // QuitSignals has those that the game needs
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"); // SDL_QUIT is the end of the desktop
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // one click raises the window and resumes
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // the desktop keeps its effects
    setenv("__GL_YIELD", "USLEEP", 0); // or NVIDIA's driver waits for the screen in a busy loop
    surviveXErrors();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        log(LogPriority::error, "view", std::string("no video: ") + SDL_GetError());
    if (!device::hasDesktop())
        SDL_GL_LoadLibrary(nullptr); // keeps the driver loaded from one test's window to the next

    window->isFullscreen = fullscreen && device::hasDesktop();
    window->hasPlace = !window->isFullscreen;
    window->windowedSize = wantedSize.value_or(usualWindowSize());
}

View::~View()
{
    SDL_GL_DeleteContext(window->context);
    if (hasScreen())
        SDL_DestroyWindow(window->window);
}

Size View::screenSizePx() const
{
    return exists() ? window->frameSize() : window->windowedSize;
}

float View::screenDpi() const
{
    return float(device::pixelsPerInch());
}

bool View::openSurface(const SurfaceAttributes& attributes)
{
    if (window->context)
        return true;
    if (!window->headless && !device::hasDesktop() && !SDL_getenv("SDL_VIDEODRIVER")) {
        log(LogPriority::error, "view", "there is no display; --headless runs without one");
        return false;
    }

    if (!window->open(attributes) && !window->openOtherwise(attributes)) {
        log(LogPriority::error, "view", std::string("no OpenGL ES 3: ") + SDL_GetError());
        return false;
    }
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11") && eglGetCurrentContext())
        log(LogPriority::warning, "view", "GLX offers no OpenGL ES 3, so EGL shows the frames");
    // OpenGL ES begins with this on. Some drivers give the window an sRGB surface that nobody asked for, on
    // which all colours would turn pale.
    if (SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control"))
        glDisable(GL_FRAMEBUFFER_SRGB_EXT);
    SDL_GL_SetSwapInterval(window->waitsForScreen);
    watchForCancelledFingers(window->window);
    return true;
}

bool View::create(const std::string& title)
{
    if (!openSurface({}))
        return false;
    if (!window->isShown) {
        SDL_SetWindowTitle(window->window, title.c_str());
        SDL_ShowWindow(window->window);
        SDL_StopTextInput(); // SDL begins with it; Input turns it on
        window->isShown = true;
        beginFrame(); // or the desktop would be seen in the window until the first picture
        present();
    }
    return true;
}

bool View::exists() const
{
    return window->isShown;
}

void View::setDesignResolution(int width, int height)
{
    if (width > 0 && height > 0)
        window->design = {width, height};
}

Size View::designResolution() const
{
    return window->design == Size() ? window->frameSize() : window->design;
}

Point View::toDesign(Point windowPixel) const
{
    const Size frame = window->frameSize();
    const Placement area = place(designResolution(), frame);
    return {(windowPixel.x + 0.5f - area.x) / area.scaleX,
            (float(frame.height) - windowPixel.y - 0.5f - area.y) / area.scaleY};
}

float View::pixelSize() const
{
    const Placement area = place(designResolution(), window->frameSize());
    return 1 / std::min(area.scaleX, area.scaleY);
}

void View::setScissor(const Rect& designArea)
{
    const Placement area = place(designResolution(), window->frameSize());
    const auto toX = [&](float x) { return int(std::lround(area.x + x * area.scaleX)); };
    const auto toY = [&](float y) { return int(std::lround(area.y + y * area.scaleY)); };

    const int left = toX(designArea.x);
    const int bottom = toY(designArea.y);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, std::max(0, toX(designArea.x + designArea.width) - left),
              std::max(0, toY(designArea.y + designArea.height) - bottom));
}

void View::clearScissor()
{
    glDisable(GL_SCISSOR_TEST);
}

void View::toggleFullscreen()
{
    if (!window->window || !device::hasDesktop() || !hasScreen())
        return;

    SDL_Window* const shown = window->window;
    window->isFullscreen = !window->isFullscreen;
    if (window->isFullscreen) {
        window->wasMaximized = SDL_GetWindowFlags(shown) & SDL_WINDOW_MAXIMIZED;
        window->windowedSize = window->frameSize();
        SDL_SetWindowFullscreen(shown, SDL_WINDOW_FULLSCREEN_DESKTOP);
        if (fillScreen(shown))
            window->hasPlace = false;
        return;
    }

    SDL_SetWindowFullscreen(shown, 0); // some window managers then forget what was before
    if (window->wasMaximized) {
        SDL_MaximizeWindow(shown);
        return;
    }
    SDL_SetWindowSize(shown, window->windowedSize.width, window->windowedSize.height);
    if (!std::exchange(window->hasPlace, true))
        SDL_SetWindowPosition(shown, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
}

void View::takeFocus()
{
    SDL_SetWindowInputFocus(window->window);
}

// Doesn't restore a minimised window: SDL_RestoreWindow blocks the game while the window is on another desktop.
void View::askForAttention()
{
    if (!(SDL_GetWindowFlags(window->window) & SDL_WINDOW_INPUT_FOCUS))
        SDL_FlashWindow(window->window, SDL_FLASH_UNTIL_FOCUSED);
}

void View::setIcon(const Image& picture)
{
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<std::uint8_t*>(picture.pixels.data()), picture.width, picture.height, 32,
        picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window->window, surface);
    SDL_FreeSurface(surface);
}

void View::setKeepScreenOn(bool on)
{
    if (on)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

bool View::pumpEvents()
{
    // If the connection to a Wayland desktop breaks while events wait in its queue, libdecor, which SDL calls, can
    // loop over them for ever. So the queue is emptied first.
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window->window, &system) && system.subsystem == SDL_SYSWM_WAYLAND &&
        wl_display_dispatch_pending(system.info.wl.display) < 0)
        return false;

    SDL_PumpEvents();
    SDL_Event end;
    return SDL_PeepEvents(&end, 1, SDL_GETEVENT, SDL_QUIT, SDL_QUIT) <= 0;
}

void View::beginFrame()
{
    const Placement area = place(designResolution(), window->frameSize());

    clearScissor();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glViewport(int(area.x), int(area.y), int(area.width), int(area.height));
}

void View::present()
{
    const bool mustWait = !window->headless && isFastEnough(window->window);
    if (std::exchange(window->waitsForScreen, mustWait) != mustWait)
        SDL_GL_SetSwapInterval(mustWait);
    window->visibility.beforeFrame(window->window);
    SDL_GL_SwapWindow(window->window);
    if (window->headless)
        glFinish(); // without a real swap, frames would pile up undrawn
}

bool View::isSeen() const
{
    return window->visibility.isSeen();
}

Image View::readFrame() const
{
    return readPixels(window->frameSize());
}

}

#ifdef __SANITIZE_ADDRESS__
// The graphics driver is loaded at run time and has thread-local data. The leak checker guesses the
// size of that data, and crashes at exit when it lies at certain addresses. It finds the data without
// guessing too.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0:print_suppressions=0";
}

// On Debian 13 the driver itself leaks a little whenever it adds to its cache on the disk.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libgallium";
}
#endif
