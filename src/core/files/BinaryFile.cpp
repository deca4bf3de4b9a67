/*
 * Reads and writes binary records through one buffer in memory. Opening for reading loads the
 * whole file, and the typed reads then fetch their bytes through take(), which checks the length,
 * moves the cursor and remembers a failure. Writing appends to the same buffer, which close()
 * stores in one step. The format holds no names or types, so a reader must ask for the same fields
 * in the same order as the writer.
 */
#include "core/files/BinaryFile.h"

#include "host/Files.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

namespace BGUI {

// On a big-endian machine the stored int 1 would be read as 16777216.
static_assert(std::endian::native == std::endian::little, "values are copied as they are stored");

bool BinaryFile::openReadFile(const std::string& name)
{
    // Opening resets the cursor and the failure, so one object can serve several files in turn.
    // Data written but not yet closed is dropped here.
    data = host::files::read(name);
    cursor = 0;
    failed = false;
    mode = data.empty() ? Mode::closed : Mode::reading;
    return isOpen();
}

bool BinaryFile::openWriteFile(const std::string& name)
{
    path = name;
    data.clear();
    failed = false;
    mode = path.empty() ? Mode::closed : Mode::writing;
    return isOpen();
}

bool BinaryFile::close()
{
    // Both members are reset before any return, so a failed file is closed too and a second
    // close() returns false. `failed` is left as it is, and hasFailed() still answers afterwards.
    const Mode finished = std::exchange(mode, Mode::closed);
    const std::string bytes = std::exchange(data, {});

    if (finished == Mode::closed || failed)
        return false;
    // A file that was read ends here without touching the disk. A failed write has already
    // returned above, so the old file is not replaced.
    return finished == Mode::reading || host::files::writeAtomic(path, bytes);
}

bool BinaryFile::copyFile(const std::string& from, const std::string& to)
{
    const std::string bytes = host::files::read(from);
    // The source is read completely first, so a missing or empty one leaves the target as it was.
    return !bytes.empty() && host::files::writeAtomic(to, bytes);
}

std::size_t BinaryFile::bytesLeft() const
{
    // The cursor never passes the end of the data, so the subtraction can't wrap round. After a
    // failure the result is 0, which also ends a loop that runs while bytes are left.
    return mode == Mode::reading && !failed ? data.size() - cursor : 0;
}

const char* BinaryFile::take(std::size_t size)
{
    // Comparing with the bytes left avoids the overflow that cursor + size could have. A request
    // for 4 bytes when 3 are left fails and does not move the cursor.
    if (mode != Mode::reading || size > bytesLeft())
        failed = true;
    if (failed)
        return nullptr;

    // The result is the start of the block just passed: from cursor 4, taking 8 moves the cursor
    // to 12 and returns offset 4. The pointer leads into `data`, so it must be used before the
    // next open or close.
    cursor += size;
    return data.data() + cursor - size;
}

template <class Value>
Value BinaryFile::readValue()
{
    // The zero set here is what a failed read returns. The bytes are copied, not cast, because the
    // cursor need not be aligned for Value.
    Value value{};
    if (const char* bytes = take(sizeof(Value)))
        std::memcpy(&value, bytes, sizeof(Value));
    return value;
}

int BinaryFile::readInt()
{
    return readValue<std::int32_t>();
}

int BinaryFile::readCount(std::size_t leastBytesEach)
{
    const int count = readInt();
    // Call this with the smallest size a record can have. With 100 bytes left and at least 8 for
    // each record, a count of 12 passes (96) and 13 fails (104), so a damaged count can't make a
    // loader reserve a huge list. The sign is tested first, because the cast would turn -1 into an
    // enormous number.
    if (count < 0 || static_cast<std::size_t>(count) * leastBytesEach > bytesLeft())
        failed = true;
    return failed ? 0 : count;
}

std::uint64_t BinaryFile::readUnsignedLong()
{
    return readValue<std::uint64_t>();
}

unsigned char BinaryFile::readUnsignedChar()
{
    return readValue<unsigned char>();
}

char BinaryFile::readChar()
{
    return readValue<char>();
}

bool BinaryFile::readBoolean()
{
    return readInt() == 1;
}

// NaN and infinity read as 0, because they would spread to every value computed from them.
float BinaryFile::readFloat()
{
    const float value = readValue<float>();
    // Replacing the value does not mark the file as failed, so close() can still return true.
    return std::isfinite(value) ? value : 0;
}

double BinaryFile::readDouble()
{
    const double value = readValue<double>();
    return std::isfinite(value) ? value : 0;
}

std::string BinaryFile::readString()
{
    // The stored size includes the terminating zero: "abc" has size 4, and strnlen cuts it back to
    // 3. strnlen also stays within the block if the zero is absent. After a failed count, take(0)
    // returns null and the text is empty.
    const int size = readCount(1);
    const char* bytes = take(size);
    return bytes ? std::string(bytes, strnlen(bytes, size)) : std::string();
}

void BinaryFile::readUCharArray(unsigned char* out, int size)
{
    // A negative size would become a huge unsigned number in take() and mark a good file as
    // failed.
    if (size <= 0)
        return;
    // This is all or nothing: if the file is too short, the remaining bytes are not copied and the
    // whole buffer is cleared.
    if (const char* bytes = take(size))
        std::memcpy(out, bytes, size);
    else
        std::memset(out, 0, size);
}

template <class Value>
void BinaryFile::writeValue(Value value)
{
    // Outside writing mode the value is dropped without setting `failed`. Appending during reading
    // would lengthen the data that bounds the reads.
    if (mode == Mode::writing)
        data.append(reinterpret_cast<const char*>(&value), sizeof(Value));
}

void BinaryFile::writeInt(int value)
{
    writeValue<std::int32_t>(value);
}

void BinaryFile::writeUnsignedLong(std::uint64_t value)
{
    // The number of bytes stored follows from the parameter's type, so changing that type changes
    // the file format.
    writeValue(value);
}

void BinaryFile::writeUnsignedChar(unsigned char value)
{
    writeValue(value);
}

void BinaryFile::writeChar(char value)
{
    writeValue(value);
}

void BinaryFile::writeBoolean(bool value)
{
    writeInt(value ? 1 : 0);
}

void BinaryFile::writeFloat(float value)
{
    writeValue(value);
}

void BinaryFile::writeDouble(double value)
{
    writeValue(value);
}

// The terminating zero byte is stored and counted; readers stop at the first zero.
void BinaryFile::writeString(const std::string& text)
{
    // The length is stored as an int, so a longer text is refused before anything is appended. The
    // failure makes close() return false and write nothing.
    const std::size_t size = text.size() + 1;
    if (size > static_cast<std::size_t>(std::numeric_limits<int>::max())) {
        failed = true;
        return;
    }
    writeInt(static_cast<int>(size));
    writeUCharArray(reinterpret_cast<const unsigned char*>(text.c_str()), static_cast<int>(size));
}

void BinaryFile::writeUCharArray(const unsigned char* bytes, int size)
{
    // No length is stored with the bytes, so the reader must know the size by itself or from a
    // count written before.
    if (mode == Mode::writing && size > 0)
        data.append(reinterpret_cast<const char*>(bytes), size);
}

}
