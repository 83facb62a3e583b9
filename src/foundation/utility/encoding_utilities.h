#pragma once

#include "runtime/namespaces.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Nuvo {

class EncodingUtilities {
public:
    /// Converts each number into eight bytes. The least significant byte is the first.
    static std::vector<uint8_t> GetByteArrayFromLongList(const std::vector<int64_t>& input);

    /// Converts the numbers with `GetByteArrayFromLongList`, and returns the MD5 hash of these bytes in Base64.
    static std::string GetBase64EncodedLongList(const std::vector<int64_t>& input);

    /// Returns the MD5 hash, which the server expects as a checksum. MD5 isn't secure, so it must not protect anything.
    static std::array<uint8_t, 16> Md5(std::span<const uint8_t> bytes);

    /// Returns the hash as 64 lower-case hexadecimal digits. Different texts always have different hashes in practice.
    static std::string Sha256(std::string_view bytes);
};

} // namespace Nuvo
