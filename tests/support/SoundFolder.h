#pragma once

#include "support/AssetRoot.h"
#include "support/Bytes.h"
#include "support/TemporaryFolder.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>

namespace support {

// An asset root with sounds in it:
//
//     support::SoundFolder sounds;
//     sounds.add("splash1.wav", 0.5);
class SoundFolder {
public:
    SoundFolder()
    {
        std::filesystem::create_directories(root.path() + folder);
        add("silence.wav", 0.1); // plays in the place of missing sounds
    }

    // A WAV file of this many seconds of silence, whatever its extension. Its path from the root.
    std::string add(const std::string& name, double seconds)
    {
        constexpr std::uint32_t rate = 8000; // 8 bits, one channel
        const auto size = static_cast<std::uint32_t>(seconds * rate);
        std::string bytes = "RIFF" + little(36 + size, 4) + "WAVEfmt " + little(16, 4);
        bytes += little(1, 2) + little(1, 2) + little(rate, 4) + little(rate, 4) + little(1, 2);
        bytes += little(8, 2) + "data" + little(size, 4) + std::string(size, '\x80');
        return write(name, bytes);
    }

    // An effect that plays a second of silence.
    void addEffect(const std::string& name, bool alwaysNeeded = true)
    {
        effects += "<sound name='" + name + "' alwaysneeded='" + (alwaysNeeded ? "true" : "false") +
                   "'><sample filename='" + name + "'/></sound>";
        add(name + ".wav", 1);
        write("soundeffects.xml", "<r>" + effects + "</r>");
    }

    std::string write(const std::string& name, const std::string& bytes)
    {
        std::ofstream(root.path() + folder + name, std::ios::binary) << bytes;
        return folder + name;
    }

private:
    const std::string folder = "game/built/sounds/";
    const TemporaryFolder root;
    const AssetRoot assets{root.path()};
    std::string effects;
};

}
