#pragma once

#include "datamaker/Problems.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sndfile.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace datamaker {

// An empty source folder and an empty target folder for one test.
class GameDataFolder : public testing::Test {
protected:
    void write(const std::string& file, const std::string& text)
    {
        std::filesystem::create_directories((gamedata / file).parent_path());
        std::ofstream(gamedata / file) << text;
    }

    std::string read(const std::string& file) const
    {
        std::ifstream in(data / file);
        return {std::istreambuf_iterator<char>(in), {}};
    }

    // All channels of a sound that was made, sample by sample.
    std::vector<float> samples(const std::string& name) const
    {
        SF_INFO info{};
        SNDFILE* file = sf_open((data / "game/built/sounds" / name).c_str(), SFM_READ, &info);
        std::vector<float> read(std::size_t(info.frames * info.channels));
        sf_read_float(file, read.data(), sf_count_t(read.size()));
        sf_close(file);
        return read;
    }

    // Whether exactly one fault was found, and its line names `file`.
    bool onlyFaultIsIn(const std::string& file) const
    {
        return problems.lines().size() == 1 && problems.lines()[0].find(file) != std::string::npos;
    }

    support::TemporaryFolder folder;
    const std::filesystem::path gamedata = folder.path() + "gamedata";
    const std::filesystem::path data = folder.path() + "data";
    Problems problems;
};

}
