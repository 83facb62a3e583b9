/*
 * Builds a small buffer with the flatbuffers library and reads it back through the utility, first
 * whole behind some leading bytes, then cut short, and last from an offset beyond its end.
 */
#include "foundation/flatbuffers/flat_buffer_utility.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

/// Does the same as the class that the schema compiler generates for `table Label { text: string; }`.
struct Label : flatbuffers::Table {
    // The first two 16-bit entries of a vtable hold sizes, so the first field's entry is at byte
    // 4.
    static constexpr flatbuffers::voffset_t textField = 4;

    const flatbuffers::String* Text() const { return GetPointer<const flatbuffers::String*>(textField); }

    bool Verify(flatbuffers::Verifier& verifier) const {
        return VerifyTableStart(verifier) && VerifyOffset(verifier, textField) && verifier.VerifyString(Text()) &&
               verifier.EndTable();
    }
};

TEST(FlatBufferUtility, ReadsBackWhatItBuiltAndRefusesItWhenCutShort) {
    // One byte is too little for the table, so the builder has to grow.
    flatbuffers::FlatBufferBuilder builder = FlatBufferUtility::CreateFlatBufferBuilder(1);
    const auto text = builder.CreateString("meadow");
    const auto start = builder.StartTable();
    builder.AddOffset(Label::textField, text);
    std::vector<uint8_t> bytes =
        FlatBufferUtility::FinishAndBuild(builder, flatbuffers::Offset<Label>(builder.EndTable(start)));

    // Leading bytes that aren't part of the buffer show that reading starts at the given offset.
    bytes.insert(bytes.begin(), 8, 0xFF);
    EXPECT_EQ(FlatBufferUtility::CreateByteBuffer(bytes, 8).Root<Label>().Text()->str(), "meadow");
    // The string was built first and so lies last. This cuts off its end, and verification fails.
    bytes.resize(bytes.size() - 4);
    EXPECT_THROW(FlatBufferUtility::CreateByteBuffer(bytes, 8).Root<Label>(), DataError);
    // A bad offset is refused at once, before a root is read.
    EXPECT_THROW(FlatBufferUtility::CreateByteBuffer(bytes, 1000), ArgumentOutOfRangeError);
}

} // namespace
} // namespace Nuvo
