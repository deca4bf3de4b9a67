#pragma once

#include <cstdint>
#include <string>

class KWindow;

// The small services of the platform: the clock of the game, paths and folders, one channel of
// music, web addresses.
class KMiscTools {
public:
    KMiscTools() = delete;

    static void initMiscTools() {}
    static void cleanup();
    static void setKWindow(KWindow* window) {}

    // The clock advances once a frame, by the frame's delta in whole milliseconds: every reader in a
    // frame sees the same time, and none passes while the frame loop is stopped.
    static void incrementMillisecondsBySeconds(float seconds);
    static std::uint64_t getMilliseconds() { return millisecondsElapsed; }
    static void initMillisecond() {}
    static void pause(long milliseconds, bool processEvents) {} // the clock can't move in a frame

    static std::uint64_t getAbsoluteSeconds(); // of the system's clock, since 1970
    static int getYear() { return 0; }

    static std::string makeFilePath(const std::string& path); // with "/" between the folders
    static void cleanPath(std::string& path);
    static std::string getGameFolder() { return {}; }
    static std::string getUserFolder() { return {}; }
    static const std::string& getPreferencesFolder(); // ends in "/"
    static std::string getUserName() { return {}; }
    static std::string getOSVersion() { return {}; }
    static bool fileExists(const std::string& path);

    // Folders are neither made nor listed on this platform.
    using FolderCallback = bool (*)(const char* name, bool isFolder, void* userData);
    static bool createDirectory(const std::string& path);
    static void enumerateFolder(const std::string& folder, FolderCallback callback, void* userData);

    // Volumes run from 0 to 100. Returns the host's id of the song, or host::Audio::invalidId on
    // failure.
    static int playBackgroundMusic(const std::string& file, long volume, bool loop, bool = false);
    static void setBackgroundMusicVolume(long volume);
    static void stopBackgroundMusic();

    static void launchURL(const std::string& url, bool = false); // http and https only
    static void launchFile(const char* path, bool = false) {}
    static void messageBox(const char* title, const char* text) {}
    static int alertBox(const char* title, const char* text, const char* first, const char* second)
    {
        return 0;
    }
    static void signalUser() {}
    static unsigned long utf8ToWideChar(wchar_t* wide, const char* utf8, unsigned long size)
    {
        return 0;
    }

    // Data and machine are both little-endian.
    static std::int16_t flipShort(std::int16_t value) { return value; }
    static std::int64_t flipLong(std::int64_t value) { return value; }
    static std::int32_t flipInt32(std::int32_t value) { return value; }
    static float flipFloat(float value) { return value; }
    static double flipDouble(double value) { return value; }

    static void flurryLogEvent(const std::string& event) {}
    static void flurryLogEvent(const std::string& event, const std::string& key,
                               const std::string& value)
    {}
    static bool probablyInEurope() { return false; }

private:
    static inline std::uint64_t millisecondsElapsed = 0;
};
