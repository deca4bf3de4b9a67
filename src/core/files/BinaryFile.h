#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace BGUI {

// A binary file held in memory: either read from front to back, or built up and written by close().
//
// Nothing in a file is trusted. After the first failed read, every further read returns zero or an
// empty text, so a loader can run to its end and check once. Read the length of a list with
// readCount(), which fails if the rest of the file is too short for that many records.
class BinaryFile {
public:
    BinaryFile() = default;
    BinaryFile(const BinaryFile&) = delete;
    BinaryFile& operator=(const BinaryFile&) = delete;

    [[nodiscard]] bool openReadFile(const std::string& path); // false when missing or empty

    // Nothing touches the disk before close(); without it the old file stays as it is.
    [[nodiscard]] bool openWriteFile(const std::string& path);

    // Returns true if every read succeeded, or if the written file is completely on disk.
    [[nodiscard]] bool close();

    // An empty file counts as missing here too, and nothing is written.
    [[nodiscard]] static bool copyFile(const std::string& from, const std::string& to);

    bool isOpen() const { return mode != Mode::closed; }
    bool hasFailed() const { return failed; }
    std::size_t bytesLeft() const;

    // Marks the file as bad for a fault that only the caller can see, such as an unknown record
    // type.
    void setFailed() { failed = true; }

    // Little-endian, without padding. A boolean is an int that is true only when it equals 1.
    int readInt();
    int readCount(std::size_t leastBytesEach); // reads the number of records that follow
    std::uint64_t readUnsignedLong();
    unsigned char readUnsignedChar();
    char readChar();
    bool readBoolean();
    float readFloat();
    double readDouble();
    std::string readString();
    void readUCharArray(unsigned char* out, int size); // fills with zeros if the file is too short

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

    const char* take(std::size_t size); // null if the file is too short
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
