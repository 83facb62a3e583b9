#pragma once

#include "runtime/error.h"

#include <flatbuffers/flatbuffers.h>

#include <span>
#include <vector>

// This header includes the whole FlatBuffers library, so include it only where FlatBuffers are read or written.

namespace Nuvo {

/// A FlatBuffer in memory that the caller owns. The bytes must not change or be freed while its tables are in use.
struct ByteBuffer {
    std::span<const uint8_t> bytes;

    /// Returns the root table. Before that, checks the whole buffer, so that reading its tables never goes beyond its
    /// bytes. Throws `DataError` if the buffer is damaged.
    template <class Table>
    const Table& Root() const {
        flatbuffers::Verifier verifier(bytes.data(), bytes.size());
        if (!verifier.VerifyBuffer<Table>())
            throw DataError(ShortTypeName(typeid(Table)) + ": the buffer is damaged");
        return *flatbuffers::GetRoot<Table>(bytes.data());
    }
};

/// Creates FlatBuffers and their builders.
class FlatBufferUtility {
public:
    static flatbuffers::FlatBufferBuilder CreateFlatBufferBuilder(int startingBytes);

    /// Returns a view of `bytes` that begins at the index `startingBytes`. Nothing is copied. Throws
    /// `ArgumentOutOfRangeError` if the index is outside of `bytes`.
    static ByteBuffer CreateByteBuffer(std::span<const uint8_t> bytes, int startingBytes = 0);

    /// Completes the buffer with its root table, and returns a copy of its bytes. The buffer gets no file identifier.
    template <class Table>
    static std::vector<uint8_t> FinishAndBuild(flatbuffers::FlatBufferBuilder& builder,
                                               flatbuffers::Offset<Table> endingOffset) {
        builder.Finish(endingOffset);
        return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
    }
};

} // namespace Nuvo
