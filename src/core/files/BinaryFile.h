#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace BGUI {

// A binary file, whole in memory: read from front to back, or gathered and put on disk by close().
//
// Nothing in a file is trusted. After the first read that goes wrong every further one gives zero
// or an empty text, so a loader runs through and asks once at the end whether all of it was good.
// The length of a list comes from readCount(): a count that the rest of the file can't hold is a
// bad read.
class BinaryFile {
public:
    BinaryFile() = default;
    BinaryFile(const BinaryFile&) = delete;
    BinaryFile& operator=(const BinaryFile&) = delete;

    [[nodiscard]] bool openReadFile(const std::string& path); // false when missing or empty

    // Nothing touches the disk before close(); without it the old file stays as it is.
    [[nodiscard]] bool openWriteFile(const std::string& path);

    // True when every read lay within the file, or when all that was written is on disk.
    [[nodiscard]] bool close();

    // An empty file counts as missing here too, and nothing is written.
    [[nodiscard]] static bool copyFile(const std::string& from, const std::string& to);

    bool isOpen() const { return mode != Mode::closed; }
    bool hasFailed() const { return failed; }
    std::size_t bytesLeft() const;

    // For what only the reader can find wrong, such as an unknown kind. It ends the reading.
    void setFailed() { failed = true; }

    // Little-endian, without padding. A boolean is an int that is true only when it equals 1.
    int readInt();
    int readCount(std::size_t leastBytesEach); // of the records that follow; see above
    std::uint64_t readUnsignedLong();
    unsigned char readUnsignedChar();
    char readChar();
    bool readBoolean();
    float readFloat();
    double readDouble();
    std::string readString();
    void readUCharArray(unsigned char* out, int size); // zeros when they aren't all there

    void writeInt(int value);
    void writeUnsignedLong(std::uint64_t value);
    void writeUnsignedChar(unsigned char value);
    void writeChar(char value);
    void writeBoolean(bool value);
    void writeFloat(float value);
    void writeDouble(double value);
    void writeString(const std::string& text);
    void writeUCharArray(const unsigned char* bytes, int size);

private:
    enum class Mode { closed, reading, writing };

    const char* take(std::size_t size); // none when they aren't all there
    template <class Value>
    Value readValue();
    template <class Value>
    void writeValue(Value value);

    Mode mode = Mode::closed;
    std::string path; // of the file that is written
    std::string data;
    std::size_t cursor = 0;
    bool failed = false;
};

}
