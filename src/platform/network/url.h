#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// The parts of an HTTP or WebSocket address.
struct Url {
    /// Returns nothing if the text isn't a valid address that begins with "http://", "https://", "ws://" or "wss://".
    static std::optional<Url> TryParse(std::string_view text);

    /// Escapes a text for use in an address. Every byte becomes "%XX", except for letters, digits and the characters
    /// "-._~".
    static std::string EscapeData(std::string_view text);

    bool IsSecure() const { return scheme == "https" || scheme == "wss"; }
    bool HasNumericHost() const;
    /// Returns the host and the port, as in "example.org:443". An IPv6 address is in square brackets.
    std::string Authority() const;
    std::string ToString() const { return scheme + "://" + Authority() + path; }

    std::string scheme;
    std::string host;
    int port = 0;
    /// The path with its leading slash, and the query. Empty if the address has neither.
    std::string path;
};

} // namespace Engine
