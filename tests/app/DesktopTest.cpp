// The game in a real window, on desktops that nobody sees. All other tests run without a window.

#include "support/RealProgram.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <set>
#include <string_view>
#include <thread>

using namespace std::chrono_literals;

namespace {

// An X server or a Wayland desktop. It is killed with its object, and also if the test's process dies.
class Server {
public:
    explicit Server(const std::string& command)
        : output(popen(("echo $$; exec setpriv --pdeathsig KILL " + command).c_str(), "r")),
          process(std::stoi(readLine()))
    {}
    ~Server() { end(); }
    Server(const Server&) = delete;
    Server& operator=(const Server&) = delete;

    std::string readLine()
    {
        std::string line;
        for (int letter; (letter = std::fgetc(output)) != EOF && letter != '\n';)
            line += char(letter);
        return line;
    }

    void end()
    {
        if (!output)
            return;
        kill(process, SIGKILL);
        pclose(std::exchange(output, nullptr));
    }

private:
    FILE* output;
    const pid_t process;
};

template <class Condition>
bool waitFor(Condition condition)
{
    const auto end = std::chrono::steady_clock::now() + 60s;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(100ms);
    }
    return true;
}

class DesktopTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_NE(display, "DISPLAY=:") << "Xvfb can't start"; }

    // An empty screen is black, and the game's menu has thousands of colours, down to the last corner.
    bool showsTheGame() const
    {
        std::ifstream file(folder.path() + "Xvfb_screen0", std::ios::binary);
        const std::string pixels(std::istreambuf_iterator<char>(file), {});
        std::set<std::string_view> colours;
        for (std::size_t i = 0; i < pixels.size(); i += 4)
            colours.insert(std::string_view(pixels).substr(i, 4));
        return colours.size() > 2000 && !pixels.ends_with(std::string(4, '\0'));
    }

    const support::TemporaryFolder folder;
    // The server's process number serves as its display number, so that no two servers share one. Xvfb prints
    // the number when it is ready. "-nolisten unix" keeps it from leaving files in /tmp.
    Server screen{
        "Xvfb :$$ -displayfd 1 -nolisten tcp -nolisten unix -screen 0 640x480x24 -fbdir " +
        folder.path()};
    const std::string display = "DISPLAY=:" + screen.readLine();
    const std::string silence = "SDL_AUDIODRIVER=dummy";
    const std::string leaks = "ASAN_OPTIONS=detect_leaks=0"; // graphics drivers have some
    const std::string prefs = folder.path() + "prefs";
    const std::vector<std::string> arguments = {"--size=640x480", "--prefs=" + prefs};
};

}

TEST_F(DesktopTest, TheGameIsSeenUnderX11AndEndsWithItsServer)
{
    support::RealProgram game(arguments, {"SDL_VIDEODRIVER=x11", display, silence, leaks});
    EXPECT_TRUE(waitFor([&] { return showsTheGame(); })) << game.getLog();
    screen.end();
    EXPECT_TRUE(waitFor([&] { return game.hasEnded(); }));
}

TEST_F(DesktopTest, TheGameCanStartOnTheWholeScreen)
{
    const support::RealProgram game({"--size=320x240", "--fullscreen", "--prefs=" + prefs},
                                    {"SDL_VIDEODRIVER=x11", display, silence, leaks});
    EXPECT_TRUE(waitFor([&] { return showsTheGame(); })) << game.getLog();
}

TEST_F(DesktopTest, TheGameIsSeenUnderWaylandAndSavesWhenItsDesktopCrashes)
{
    const std::string sockets = "XDG_RUNTIME_DIR=" + folder.path();
    Server desktop("env " + display + " " + sockets +
                   " weston --no-config --backend=x11-backend.so --shell=kiosk-shell.so"
                   " --width=640 --height=480 --idle-time=0 --socket=sea --log=/dev/null");
    ASSERT_TRUE(waitFor([&] { return std::filesystem::exists(folder.path() + "sea"); }))
        << "weston can't start";

    support::RealProgram game(
        arguments, {"SDL_VIDEODRIVER=wayland", "WAYLAND_DISPLAY=sea", sockets, silence, leaks});
    EXPECT_TRUE(waitFor([&] { return showsTheGame(); })) << game.getLog();
    std::filesystem::remove(prefs + "/options.xml"); // the game has written it at the start
    desktop.end();
    ASSERT_TRUE(waitFor([&] { return game.hasEnded(); }));
    EXPECT_EQ(game.waitForEnd(), 0);
    EXPECT_TRUE(std::filesystem::exists(prefs + "/options.xml"));
}
