/*
 * Moves whole JSON texts through streams and turns stream failures into exceptions. It also writes
 * the fields of a record as one flat object, which is built completely before the first byte goes
 * out.
 */
#include "foundation/json/json_serializer_utility.h"

#include <istream>
#include <ostream>

namespace Nuvo {

std::string JsonSerializerUtility::ReadAll(std::istream& stream) {
    std::string text;
    std::array<char, 16 * 1024> block;
    // The last block is usually shorter, so `gcount` decides how much is kept: 20000 bytes arrive
    // as 16384, then 3616, then 0, which ends the loop.
    while (stream.read(block.data(), block.size()).gcount() > 0)
        text.append(block.data(), stream.gcount());
    // The loop also ends if the stream fails or was never opened. Only the end-of-file flag tells
    // a complete text from these cases.
    if (!stream.eof())
        throw IoError("The JSON stream could not be read");
    return text;
}

void JsonSerializerUtility::WriteAll(std::ostream& stream, std::string_view text) {
    // Without the flush, an error could stay hidden in the stream's buffer until after this check.
    if (!(stream << text << std::flush))
        throw IoError("The JSON stream could not be written");
}

void JsonSerializerUtility::WriteFlat(std::ostream& writer, const FieldTable& fields, const void* record) {
    WriteContext context;
    const DictionaryRef members;
    for (const Field& field : fields.All()) {
        if (ShouldJsonIgnoreField(field, record))
            continue;
        const Value value = field.Write(record, context);
        // Throwing here leaves the stream untouched, because nothing has been written yet.
        if (value.IsList() || value.IsDictionary())
            throw DataError(field.Key() + ": expected a primitive, found " + value.KindName());
        members.Set(field.Key(), value);
    }
    WriteAll(writer, Json::Write(members));
}

} // namespace Nuvo
