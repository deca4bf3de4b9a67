/*
 * Feeds lists of arguments to CommandLine::parse() and checks what comes back: settings and flags
 * if all could be read, otherwise a complaint. The first test covers good lines, with values both
 * behind a space and behind an equals sign. The second pins down the exact wording for bad ones,
 * which the player gets to read.
 */
#include "host/CommandLine.h"

#include <gtest/gtest.h>

using host::CommandLine;

namespace {

// The list starts with the first option, without the name of the program. An empty list is valid.
CommandLine parse(std::vector<const char*> arguments)
{
    return CommandLine::parse(arguments);
}

TEST(CommandLine, UnderstandsEveryOption)
{
    const CommandLine line = parse({"--headless",
                                    "--size",
                                    "1024x768",
                                    "--dpi",
                                    "300",
                                    "--frames",
                                    "60",
                                    "--step",
                                    "0.016",
                                    "--seed",
                                    "7",
                                    "--data",
                                    "d",
                                    "--prefs",
                                    "p",
                                    "--screenshot",
                                    "x.png",
                                    "--input",
                                    "play.txt",
                                    "--service",
                                    "shop=https://shop.example/?a=b",
                                    "--service",
                                    "scores="});
    EXPECT_EQ(line.complaint, "");
    EXPECT_FALSE(line.wantsHelp);

    const host::LaunchSettings& settings = line.settings;
    EXPECT_TRUE(settings.headless);
    EXPECT_EQ(settings.size, (host::Size{1024, 768}));
    EXPECT_EQ(settings.dpi, 300);
    EXPECT_EQ(settings.frames, 60);
    EXPECT_EQ(settings.step, 0.016);
    EXPECT_EQ(settings.seed, 7u);
    EXPECT_EQ(settings.dataFolder, "d");
    EXPECT_EQ(settings.prefsFolder, "p");
    EXPECT_EQ(settings.screenshotFile, "x.png");
    EXPECT_EQ(settings.inputFile, "play.txt");
    // The name ends at the first equals sign, so the one in the address stays in the value. An
    // empty value is allowed, and each further --service adds to the map.
    EXPECT_EQ(settings.services, (std::map<std::string, std::string>{
                                     {"shop", "https://shop.example/?a=b"}, {"scores", ""}}));

    EXPECT_EQ(parse({}).complaint, "");
    EXPECT_TRUE(parse({"--help"}).wantsHelp);
    EXPECT_TRUE(parse({"-h"}).wantsHelp);

    // Here the first equals sign ends the option and the second ends the name: --service=a=b gives
    // the service a the value b.
    const CommandLine joined =
        parse({"--size=800x600", "--service=a=b", "--fullscreen", "--verbose"});
    EXPECT_EQ(joined.settings.size, (host::Size{800, 600}));
    EXPECT_EQ(joined.settings.services.at("a"), "b");
    EXPECT_TRUE(joined.settings.fullscreen);
    EXPECT_TRUE(joined.isVerbose);
}

TEST(CommandLine, SaysWhatItCannotRead)
{
    // A missing value and a bad one read differently: only the bad one is quoted, even when it is
    // empty. An option without a value never takes the next word, so the 60 behind --headless is
    // judged as an option of its own. Numbers must be whole and within range: 0 frames, a width of
    // 0 and one of 99999 are all refused.
    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{"--windowed"}, "unknown option --windowed"},
        {{"--headless=1"}, "--headless takes no value"},
        {{"--size="}, "--size needs WxH, not ''"},
        {{"--headless", "60"}, "unknown option 60"},
        {{"--frames"}, "--frames needs N"},
        {{"--frames", "0"}, "--frames needs N, not '0'"},
        {{"--frames", "6e3"}, "--frames needs N, not '6e3'"},
        {{"--size", "1024"}, "--size needs WxH, not '1024'"},
        {{"--size", "0x768"}, "--size needs WxH, not '0x768'"},
        {{"--size", "99999x768"}, "--size needs WxH, not '99999x768'"},
        {{"--step", "-1"}, "--step needs SECONDS, not '-1'"},
        {{"--step", "nan"}, "--step needs SECONDS, not 'nan'"},
        {{"--seed", "-7"}, "--seed needs N, not '-7'"},
        {{"--prefs", ""}, "--prefs needs DIR, not ''"},
        {{"--service", "shop"}, "--service needs NAME=VALUE, not 'shop'"},
    };
    for (const auto& [arguments, complaint] : cases)
        EXPECT_EQ(parse(arguments).complaint, complaint);
}

}
