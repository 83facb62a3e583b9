#pragma once

#include "runtime/error.h"

#include <flatbuffers/flatbuffers.h>

#include <span>
#include <vector>

// Brings in the whole FlatBuffers library: include it only where a table is read or written.

namespace Nuvo {

/// A view of the caller's bytes, which must stay unchanged while tables are read from it.
struct ByteBuffer {
    std::span<const uint8_t> bytes;

    /// The root table. Throws `DataError` unless everything that it leads to lies within the bytes.
    template <class Table>
    const Table& Root() const {
        flatbuffers::Verifier verifier(bytes.data(), bytes.size());
        if (!verifier.VerifyBuffer<Table>())
            throw DataError(ShortTypeName(typeid(Table)) + ": the buffer is damaged");
        return *flatbuffers::GetRoot<Table>(bytes.data());
    }
};

/// The one place where FlatBuffers builders and buffers are made.
class FlatBufferUtility {
public:
    static flatbuffers::FlatBufferBuilder CreateFlatBufferBuilder(int startingBytes);

    /// Reads `bytes` in place from `startingBytes` on; throws `ArgumentOutOfRangeError` outside them.
    static ByteBuffer CreateByteBuffer(std::span<const uint8_t> bytes, int startingBytes = 0);

    /// Finishes the builder with its root table, without a file identifier, and copies the result out.
    template <class Table>
    static std::vector<uint8_t> FinishAndBuild(flatbuffers::FlatBufferBuilder& builder,
                                               flatbuffers::Offset<Table> endingOffset) {
        builder.Finish(endingOffset);
        return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
    }
};

} // namespace Nuvo
