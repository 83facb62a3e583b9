/*
 * Creates FlatBuffer builders with a given initial size, and views of existing bytes.
 */
#include "foundation/flatbuffers/flat_buffer_utility.h"

#include "runtime/numeric.h"

namespace Nuvo {

flatbuffers::FlatBufferBuilder FlatBufferUtility::CreateFlatBufferBuilder(int startingBytes) {
    return flatbuffers::FlatBufferBuilder(CheckedCast<size_t>(startingBytes));
}

ByteBuffer FlatBufferUtility::CreateByteBuffer(std::span<const uint8_t> bytes, int startingBytes) {
    // An index equal to the size is allowed and gives an empty view: with 10 bytes, 10 passes and
    // 11 throws.
    if (startingBytes < 0 || startingBytes > std::ssize(bytes))
        throw ArgumentOutOfRangeError("Position " + std::to_string(startingBytes) + " lies outside the buffer");
    return {bytes.subspan(startingBytes)};
}

} // namespace Nuvo
