#include "host/CommandLine.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

namespace host {

namespace {

template <class Number>
bool readNumber(std::string_view text, Number& number)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

bool readSize(std::string_view text, std::optional<Size>& size)
{
    constexpr int largestSide = 8192;
    const std::size_t middle = text.find('x');
    Size read;
    if (middle == std::string_view::npos || !readNumber(text.substr(0, middle), read.width) ||
        !readNumber(text.substr(middle + 1), read.height) ||
        std::min(read.width, read.height) < 1 || std::max(read.width, read.height) > largestSide)
        return false;
    size = read;
    return true;
}

bool readName(std::string_view text, std::string& name)
{
    name = text;
    return !name.empty();
}

struct Option {
    std::string_view name;
    std::string_view value; // what it is called in the help; empty when the option stands alone
    std::string_view help;
    bool (*read)(std::string_view value, CommandLine& line); // false for a bad value
};

constexpr Option options[] = {
    {"--headless", "", "run without a window and without sound",
     [](std::string_view, CommandLine& line) { return line.settings.headless = true; }},
    {"--size", "WxH", "the window's size in pixels",
     [](std::string_view value, CommandLine& line) { return readSize(value, line.settings.size); }},
    {"--fullscreen", "", "start on the whole screen; F11 switches",
     [](std::string_view, CommandLine& line) { return line.settings.fullscreen = true; }},
    {"--dpi", "N", "take the screen for one of N pixels per inch: 300 is a phone",
     [](std::string_view value, CommandLine& line) {
         return readNumber(value, line.settings.dpi.emplace()) && *line.settings.dpi > 0;
     }},
    {"--frames", "N", "stop after N frames",
     [](std::string_view value, CommandLine& line) {
         return readNumber(value, line.settings.frames.emplace()) && *line.settings.frames > 0;
     }},
    {"--step", "SECONDS", "give every frame this length and hurry",
     [](std::string_view value, CommandLine& line) {
         double& step = line.settings.step.emplace();
         return readNumber(value, step) && std::isfinite(step) && step > 0;
     }},
    {"--seed", "N", "start the random numbers here",
     [](std::string_view value, CommandLine& line) {
         return readNumber(value, line.settings.seed.emplace());
     }},
    {"--data", "DIR", "read the game's data from this folder",
     [](std::string_view value, CommandLine& line) {
         return readName(value, line.settings.dataFolder);
     }},
    {"--prefs", "DIR", "keep settings and progress in this folder",
     [](std::string_view value, CommandLine& line) {
         return readName(value, line.settings.prefsFolder);
     }},
    {"--screenshot", "FILE", "write the last frame as a PNG picture",
     [](std::string_view value, CommandLine& line) {
         return readName(value, line.settings.screenshotFile);
     }},
    {"--input", "FILE", "play the touches, keys and texts of this file",
     [](std::string_view value, CommandLine& line) {
         return readName(value, line.settings.inputFile);
     }},
    {"--service", "NAME=VALUE", "set the address of a server, shop or web page",
     [](std::string_view value, CommandLine& line) {
         const std::size_t middle = value.find('=');
         if (middle == 0 || middle == std::string_view::npos)
             return false;
         line.settings.services[std::string(value.substr(0, middle))] = value.substr(middle + 1);
         return true;
     }},
    {"--verbose", "", "also print debug and info lines",
     [](std::string_view, CommandLine& line) { return line.isVerbose = true; }},
    {"--help", "", "show this text (also -h)",
     [](std::string_view, CommandLine& line) { return line.wantsHelp = true; }},
};

}

CommandLine CommandLine::parse(std::span<const char* const> arguments)
{
    CommandLine line;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const std::size_t equals = argument.find('=');
        const bool hasValue = equals != std::string_view::npos; // as in --size=800x600
        const std::string name(argument == "-h" ? "--help" : argument.substr(0, equals));
        const auto* const option =
            std::find_if(std::begin(options), std::end(options),
                         [&](const Option& known) { return known.name == name; });
        if (option == std::end(options)) {
            line.complaint = "unknown option " + name;
            return line;
        }

        const bool takesValue = !option->value.empty();
        if (hasValue && !takesValue) {
            line.complaint = name + " takes no value";
            return line;
        }
        if (takesValue && !hasValue && i + 1 == arguments.size()) {
            line.complaint = name + " needs " + std::string(option->value);
            return line;
        }
        const std::string_view value = hasValue     ? argument.substr(equals + 1)
                                       : takesValue ? arguments[++i]
                                                    : "";
        if (!option->read(value, line)) {
            line.complaint = name + " needs " + std::string(option->value) + ", not '" +
                             std::string(value) + "'";
            return line;
        }
    }
    return line;
}

std::string CommandLine::help()
{
    constexpr std::size_t column = 26;
    std::string text = "Usage: play [options]\n\n";
    for (const Option& option : options) {
        std::string left = "  " + std::string(option.name) + " " + std::string(option.value);
        left.resize(column, ' ');
        text += left + std::string(option.help) + "\n";
    }
    return text;
}

}
