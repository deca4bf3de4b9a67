#pragma once

#include "host/sound/Audio.h"
#include "platform/KList.h"

#include <string>

// One sound file that can be played, once or in a loop. A one-shot that is played again starts a
// second instance; this object knows the newest only. Destroying it ends a loop and lets one-shots
// finish.
class KSound : public KObjectListable {
public:
    KSound() = default;
    ~KSound() override;

    // Both return whether the file exists.
    bool loadSample(const std::string& file, int voices, bool loop, short priority);
    bool loadStream(const std::string& file);
    static void stagePreloadStream(const std::string& file);

    void playSample();
    void stopSample();
    void playStream(bool loop);
    void stopStream() { stopSample(); }
    bool isPlaying() const; // false while paused

    void setVolume(long percent); // of the playing instance too
    void setSampleLength(float seconds) { sampleLength = seconds; }
    double getSampleLength() const { return sampleLength; } // as declared
    static float volumeToGain(long percent);

    // The host suspends, mixes and decodes. Sounds come from files only.
    void pause(bool paused) {}
    double getStreamTime() const { return 0; }
    static void disableSounds(bool disabled) {}
    static int detectFormat(const char* file) { return 0; }
    void freeSound() {}
    void cleanup() {}
    static void initializeSound() {}
    static void cleanupSound() {}
    static int loadStreamFromPtrInternal() { return 0; }
    static int openWav() { return 0; }
    static int readWav() { return 0; }
    static void closeWav() {}
    static int openOgg() { return 0; }
    static int readOgg() { return 0; }
    static void closeOgg() {}
    static void setupStream() {}
    static void updateStream() {}
    static int streamPacket() { return 0; }
    static void streamThreadMain(void* sound, long) {}
    static int vorbisUserRead() { return 0; }
    static int vorbisUserClose() { return 0; }
    static int vorbisUserTell() { return 0; }

    // Not supported on this platform: each logs an assertion line.
    bool loadStreamFromPtr(const char* data, unsigned long size);
    bool loadSampleFromPtr(const char* data, unsigned long size, long format, int voices, bool loop,
                           short priority);
    void initStream();
    bool hasStreamLooped() const;
    static void setGlobalVolumes(int samples, int streams);
    static void suspend();
    static void resume();

private:
    void start(bool loop);

    std::string fileName = "no name";
    bool looping = false;
    float volume = 1;
    double sampleLength = 0.3; // seconds
    int audioId = host::Audio::invalidId;
    bool loopStarted = false; // the instance behind audioId is a loop
};
