/*
 * Keeps headers in a plain list and searches it from the front, ignoring case in names. `Set`
 * removes the old headers and then relies on `Add`, so both drop control characters from the
 * value.
 */
#include "platform/network/http_headers.h"

#include <strings.h>

namespace Engine {
namespace {

bool IsSameName(std::string_view a, std::string_view b) {
    // The sizes must match first, because `strncasecmp` reads the same number of bytes from both
    // views.
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

} // namespace

void HttpHeaders::Set(std::string name, std::string value) {
    std::erase_if(headers, [&](const Header& header) { return IsSameName(header.name, name); });
    Add(std::move(name), std::move(value));
}

void HttpHeaders::Add(std::string name, std::string value) {
    std::erase_if(value, &IsControl);
    headers.push_back({std::move(name), std::move(value)});
}

std::optional<std::string> HttpHeaders::Get(std::string_view name) const {
    for (const Header& header : headers) {
        if (IsSameName(header.name, name))
            return header.value;
    }
    return std::nullopt;
}

} // namespace Engine
