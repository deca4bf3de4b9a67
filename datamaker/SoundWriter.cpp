/*
 * Encodes float samples into sound files through libsndfile. WAV takes one channel as it comes;
 * OGG first interleaves two channels. Both then go through one routine, which opens the file,
 * hands over the samples piece by piece and reports one problem if opening or a piece fails.
 */
#include "datamaker/SoundWriter.h"

#include "datamaker/Output.h"
#include "datamaker/Problems.h"

#include <sndfile.h>

#include <algorithm>
#include <memory>

namespace datamaker {

namespace {

constexpr double songQuality = 0.3;        // 0 to 1: about 110 kilobits a second
constexpr std::size_t framesAtOnce = 4096; // the encoder keeps them on its stack

// The unique_ptr skips this for a null handle, so a failed sf_open leaves nothing to close.
struct Closer {
    void operator()(SNDFILE* file) const { sf_close(file); }
};

void write(const std::vector<float>& frames, int channels, int format,
           const std::filesystem::path& path, Problems& problems)
{
    SF_INFO info{.samplerate = sampleRate, .channels = channels, .format = format};
    const std::unique_ptr<SNDFILE, Closer> file(sf_open(path.c_str(), SFM_WRITE, &info));
    double quality = songQuality;
    // Must come before the first write, when the Vorbis encoder is set up.
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);

    std::size_t written = 0;
    while (file && written < frames.size()) {
        // Counts single floats: a full stereo piece is 4096 * 2 = 8192, so no frame is split
        // between pieces.
        const std::size_t count = std::min(framesAtOnce * channels, frames.size() - written);
        if (sf_write_float(file.get(), &frames[written], sf_count_t(count)) != sf_count_t(count))
            break;
        written += count;
    }
    if (!file || written < frames.size())
        problems.add(path, notWritten);
}

}

void writeWav(const Samples& samples, const std::filesystem::path& file, Problems& problems)
{
    write(samples, 1, SF_FORMAT_WAV | SF_FORMAT_PCM_16, file, problems);
}

void writeOgg(const Samples& left, const Samples& right, const std::filesystem::path& file,
              Problems& problems)
{
    std::vector<float> frames;
    // `left` sets the length, so `right` must have at least as many samples.
    frames.reserve(2 * left.size());
    for (std::size_t i = 0; i < left.size(); ++i) {
        frames.push_back(left[i]);
        frames.push_back(right[i]);
    }
    write(frames, 2, SF_FORMAT_OGG | SF_FORMAT_VORBIS, file, problems);
}

}
