/*
 * Packs values into a compressed binary form and back, and discards files that can't be read.
 * `Encode` compresses the type's name and the JSON behind a header, and `Decode` undoes this
 * through `Inflate`. Neither touches the disk. `Load` runs `Decode` inside the callback of
 * `LoadOrDelete`, so a `DataError` from decoding ends as a logged error and a deleted file.
 */
#include "net/serialization_utility.h"

#include "foundation/logging/logging.h"
#include "runtime/numeric.h"

#include <zlib.h>

#include <cstring>

namespace Nuvo {
namespace {

/// The first bytes of each binary file.
constexpr std::array<char, 4> fileMark{'N', 'U', 'V', '1'};

/// The header of a binary file. After the header come the type's name, a zero byte and the data as JSON, all compressed
/// together.
struct BinaryHeader {
    std::array<char, 4> mark = fileMark;
    uint32_t inflatedSize = 0;
};

/// The maximum number of bytes that one compressed byte can expand to.
constexpr size_t maxInflation = 1032;

Bytef* BytesOf(std::string& text) {
    return reinterpret_cast<Bytef*>(text.data());
}

std::string Inflate(std::string bytes) {
    BinaryHeader header;
    if (bytes.size() < sizeof header || !std::equal(fileMark.begin(), fileMark.end(), bytes.begin()))
        throw DataError("not a serialised object");
    std::memcpy(&header, bytes.data(), sizeof header);

    // The size in the header may be damaged, so the length of the input limits the buffer: 100
    // bytes allow at most 103,200.
    std::string content(std::min<size_t>(header.inflatedSize, bytes.size() * maxInflation), '\0');
    uLongf size = content.size();
    if (uncompress(BytesOf(content), &size, BytesOf(bytes) + sizeof header, bytes.size() - sizeof header) != Z_OK)
        throw DataError("the serialised object is damaged");
    content.resize(size);
    return content;
}

} // namespace

void Serialization::LoadOrDelete(const std::filesystem::path& filename,
                                 const std::function<void(const std::string&)>& read) {
    // With an error code, `exists` returns false instead of throwing, so a file whose status can't
    // be determined counts as missing and is kept.
    std::error_code ignored;
    if (!std::filesystem::exists(filename, ignored))
        return;
    try {
        read(ReadFile(filename));
    } catch (const std::exception& error) {
        Logging::LogException(error, "{0}: Error deserializing object, deleting it.", "SerializationUtility");
        std::filesystem::remove(filename, ignored);
    }
}

std::string BinarySerializationUtility::Encode(const Value& data, const std::type_info& type) {
    std::string content = TypeName(type) + '\0' + Json::Write(data);
    const BinaryHeader header{.inflatedSize = CheckedCast<uint32_t>(content.size())};

    // `compress` needs room for the worst case. It then sets `size` to the length it really used,
    // to which `bytes` is cut below.
    uLongf size = compressBound(content.size());
    std::string bytes(sizeof header + size, '\0');
    std::memcpy(bytes.data(), &header, sizeof header);
    if (compress(BytesOf(bytes) + sizeof header, &size, BytesOf(content), content.size()) != Z_OK)
        throw IoError("Cannot serialise " + TypeName(type));
    bytes.resize(sizeof header + size);
    return bytes;
}

std::optional<Value> BinarySerializationUtility::Decode(const std::string& bytes, const std::type_info& type) {
    const std::string content = Inflate(bytes);
    const std::string label = TypeName(type) + '\0';
    // The zero byte in `label` stops "Hero" from matching "HeroList". Another type gives null
    // rather than an exception, so `LoadOrDelete` keeps the file.
    if (!content.starts_with(label))
        return std::nullopt;
    return Json::Parse(std::string_view(content).substr(label.size()));
}

} // namespace Nuvo
