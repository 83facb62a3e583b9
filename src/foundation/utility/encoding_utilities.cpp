/*
 * Turns numbers into bytes, and bytes into MD5 and SHA-256 hashes through OpenSSL. The hash of a
 * list of numbers depends on their order and on the fixed byte order.
 */
#include "foundation/utility/encoding_utilities.h"

#include "runtime/error.h"
#include "runtime/format.h"

#include <openssl/evp.h>

namespace Nuvo {

std::vector<uint8_t> EncodingUtilities::GetByteArrayFromLongList(const std::vector<int64_t>& input) {
    std::vector<uint8_t> bytes;
    for (const int64_t number : input) {
        // For example, 258 becomes the bytes 2, 1 and six zeros, and -1 becomes eight bytes of
        // 255.
        for (int shift = 0; shift < 64; shift += 8)
            bytes.push_back(static_cast<uint8_t>(number >> shift));
    }
    return bytes;
}

std::string EncodingUtilities::GetBase64EncodedLongList(const std::vector<int64_t>& input) {
    const auto digest = Md5(GetByteArrayFromLongList(input));
    // 16 bytes become 24 characters. `EVP_EncodeBlock` also writes a zero after them.
    std::array<uint8_t, 25> text{};
    const int length = EVP_EncodeBlock(text.data(), digest.data(), static_cast<int>(digest.size()));
    // `length` is 24 and doesn't count the zero at the end, so the zero stays out of the result.
    return std::string(text.begin(), text.begin() + length);
}

std::array<uint8_t, 16> EncodingUtilities::Md5(std::span<const uint8_t> bytes) {
    std::array<uint8_t, 16> digest{};
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw Error("MD5 is not available");
    return digest;
}

std::string EncodingUtilities::Sha256(std::string_view bytes) {
    std::array<uint8_t, 32> digest{};
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr))
        throw Error("SHA-256 is not available");
    std::string digits;
    // Each byte gives two digits, so 10 becomes "0a" and the length stays 64.
    for (const uint8_t byte : digest)
        digits += Format("{0:x2}", byte);
    return digits;
}

} // namespace Nuvo
