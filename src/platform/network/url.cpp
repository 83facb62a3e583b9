/*
 * Splits an address into its parts and puts them together again. `Url::TryParse` cuts off the
 * scheme and the path, and `ReadAuthority` divides the text between them into host and port. A
 * host with other characters than unreserved ones is rejected, which also excludes user names
 * before an "@".
 */
#include "platform/network/url.h"

#include "runtime/text.h"

#include <arpa/inet.h>

#include <algorithm>

namespace Engine {
namespace {

bool IsUnreserved(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.' ||
           c == '_' || c == '~';
}

bool IsAddress(int family, const std::string& host) {
    // This has room for both families: an IPv4 address fills only 4 of the 16 bytes.
    in6_addr address;
    return inet_pton(family, host.c_str(), &address) == 1;
}

bool ReadAuthority(std::string_view authority, Url& url) {
    // The colons in "[::1]" don't begin a port, so a closing bracket at the end means that there
    // is none. In "[::1]:8080", the last colon separates the port.
    const size_t colon = authority.ends_with(']') ? std::string_view::npos : authority.rfind(':');
    const std::string_view host = authority.substr(0, colon);
    if (colon == std::string_view::npos)
        url.port = url.IsSecure() ? 443 : 80;
    else
        url.port = TryParse<int32_t>(authority.substr(colon + 1)).value_or(0);
    // A port that couldn't be parsed is 0 by now, so it fails here too.
    if (url.port < 1 || url.port > 65535)
        return false;

    const bool isBracketed = host.starts_with('[') && host.ends_with(']');
    url.host = isBracketed ? host.substr(1, host.size() - 2) : host;
    return isBracketed ? IsAddress(AF_INET6, url.host) : !host.empty() && std::ranges::all_of(host, IsUnreserved);
}

} // namespace

std::optional<Url> Url::TryParse(std::string_view text) {
    const size_t separator = text.find("://");
    if (separator == std::string_view::npos)
        return std::nullopt;
    Url url{.scheme = std::string(text.substr(0, separator))};
    if (!url.IsSecure() && url.scheme != "http" && url.scheme != "ws")
        return std::nullopt;

    text.remove_prefix(separator + 3);
    // Without a slash, `find` returns `npos`. The authority is then the whole text, and the path
    // is empty.
    const std::string_view authority = text.substr(0, text.find('/'));
    url.path = text.substr(authority.size());
    return ReadAuthority(authority, url) ? std::optional(std::move(url)) : std::nullopt;
}

std::string Url::EscapeData(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : text) {
        // `char` may be signed, and a negative value would give a wrong index below. The byte 0xE9
        // has the halves 14 and 9, so it becomes "%E9".
        const auto byte = static_cast<unsigned char>(c);
        if (IsUnreserved(c))
            escaped += c;
        else
            escaped += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return escaped;
}

bool Url::HasNumericHost() const {
    return IsAddress(AF_INET, host) || IsAddress(AF_INET6, host);
}

std::string Url::Authority() const {
    // `ReadAuthority` has removed the brackets of an IPv6 address, so a colon in the host shows
    // that they are needed again.
    return (Contains(host, ":") ? "[" + host + "]" : host) + ":" + std::to_string(port);
}

} // namespace Engine
