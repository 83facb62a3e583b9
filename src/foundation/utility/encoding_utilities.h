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
    /// Eight bytes for each number, the least significant first.
    static std::vector<uint8_t> GetByteArrayFromLongList(const std::vector<int64_t>& input);

    /// The MD5 of those bytes, in Base64.
    static std::string GetBase64EncodedLongList(const std::vector<int64_t>& input);

    /// A checksum that the server expects; no protection against anyone.
    static std::array<uint8_t, 16> Md5(std::span<const uint8_t> bytes);

    /// 64 lower-case hexadecimal digits, which stand for these bytes alone.
    static std::string Sha256(std::string_view bytes);
};

} // namespace Nuvo
