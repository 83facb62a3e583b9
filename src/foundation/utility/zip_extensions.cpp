/*
 * Compresses texts with gzip into Base64, and reverses this. Compression writes into one buffer
 * that is large enough from the start, while decompression collects parts, because the final size
 * isn't known in advance. `maxSize` limits both the Base64 text that is read and the content that
 * comes out of it. Input that can't be decoded ends in a `DataError`.
 */
#include "foundation/utility/zip_extensions.h"

#include "runtime/error.h"
#include "runtime/text.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <algorithm>
#include <memory>

namespace Nuvo {
namespace {

/// With this value for the window size, zlib uses the gzip format.
constexpr int gzipWindow = 15 + 16;

Bytef* BytesOf(std::string& text) {
    return reinterpret_cast<Bytef*>(text.data());
}

std::string ToBase64(const std::string& bytes) {
    // Each group of three bytes, even an incomplete one, becomes four characters, and one more
    // byte holds the zero that `EVP_EncodeBlock` writes. For example, 4 bytes need 8 + 1.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const auto* source = reinterpret_cast<const unsigned char*>(bytes.data());
    text.resize(EVP_EncodeBlock(BytesOf(text), source, static_cast<int>(bytes.size())));
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3, '\0');
    const auto* source = reinterpret_cast<const unsigned char*>(text.data());
    // The size is checked before it is converted to `int`. Texts that are too long get -1, and so
    // fail like invalid ones.
    const int size = text.size() <= ZipExtensions::maxSize
                         ? EVP_DecodeBlock(BytesOf(bytes), source, static_cast<int>(text.size()))
                         : -1;
    // An empty text gives 0 and is rejected here too, so there are at least two characters to look
    // at below.
    if (size <= 0)
        throw DataError("not a compressed text: it is not in Base64");
    // Removes the zeros that come from the padding characters at the end of the Base64 text.
    bytes.resize(size - std::ranges::count(text.substr(text.size() - 2), '='));
    return bytes;
}

} // namespace

std::string ZipExtensions::CompressToBase64(std::string_view text) {
    std::string content(text);
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Error("gzip is not available");
    // Frees the memory of zlib on every way out, including the exceptions.
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> endAtReturn(&stream, &deflateEnd);
    std::string bytes(deflateBound(&stream, content.size()), '\0');
    stream.next_in = BytesOf(content);
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = BytesOf(bytes);
    stream.avail_out = static_cast<uInt>(bytes.size());
    // One call is enough, because `deflateBound` gives the largest size that the output can have.
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END)
        throw Error("Cannot compress the text");
    bytes.resize(stream.total_out);
    return ToBase64(bytes);
}

std::string ZipExtensions::DecompressFromBase64(std::string_view text) {
    // `FromBase64` looks for padding in the last two characters, so white space must not follow
    // them.
    std::string bytes = FromBase64(Trim(text));
    z_stream stream{};
    if (inflateInit2(&stream, gzipWindow) != Z_OK)
        throw Error("gzip is not available");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> endAtReturn(&stream, &inflateEnd);
    stream.next_in = BytesOf(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());

    std::string content;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        std::string part(64 << 10, '\0');
        stream.next_out = BytesOf(part);
        stream.avail_out = static_cast<uInt>(part.size());
        result = inflate(&stream, Z_NO_FLUSH);
        // If the input ends too early, `inflate` can't make progress and returns `Z_BUF_ERROR`, so
        // the loop ends here.
        if (result != Z_OK && result != Z_STREAM_END)
            throw DataError("not a compressed text: it is damaged or cut short");
        // `avail_out` is the space left in the part, so only the bytes written are added.
        content.append(part, 0, part.size() - stream.avail_out);
        // Checking after each part keeps a small input from filling the memory: the content
        // exceeds the limit by at most one part.
        if (content.size() > maxSize)
            throw DataError("the compressed text is too long");
    }
    return content;
}

} // namespace Nuvo
