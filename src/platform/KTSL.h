#pragma once

#include <array>
#include <memory>
#include <string>

class KBatch;
class KGraphic;
class KPixelShader;
class KVertexList;
class KWindow;

enum Erenderer : int { rendererStage = 0 }; // the only one there is

// Creates the platform objects and keeps their log. Create the window first: until then the other
// factories return null.
class KTSL {
public:
    KTSL() = delete;

    static std::unique_ptr<KWindow> createKWindow(Erenderer renderer, bool windowed);
    static std::unique_ptr<KGraphic> createKGraphic();
    static std::unique_ptr<KVertexList> createKVertexList();
    static std::unique_ptr<KBatch> createKBatch();
    static std::unique_ptr<KPixelShader> createKPixelShader();

    // The log is not written anywhere. Only its last line is kept, cut to 2047 characters.
    [[gnu::format(printf, 1, 2)]] static void logMessage(const char* format, ...);
    static constexpr auto logMessagePriority = logMessage;
    static constexpr auto logMessageUnimportant = logMessage;
    static inline std::array<char, 2048> lastMessage{};

    static void enableLog(const char* path, const char* title, const char* version, bool append) {}
    static void disableLog() {}

    // For a broken precondition: names the calling operation in the host's log, as in
    // "KWindowStage function:setWorldView line:31". The caller then goes on with its fallback.
    static void assertionFailed(const char* file = __builtin_FILE(),
                                const char* function = __builtin_FUNCTION(),
                                int line = __builtin_LINE());

    static bool checkGameInstance(const char* name) { return false; }
    static const wchar_t* getWindowClassName() { return L"name stub"; }
    static void cleanup();

    // The high-resolution variant of a picture lies beside it, with a prefix to its name.
    static std::string getIPad3VersionFileName(const std::string& path);

private:
    static inline int renderer = -1; // none until the first window
};
