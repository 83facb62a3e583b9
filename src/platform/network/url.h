#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// An HTTP or WebSocket address, taken apart.
struct Url {
    /// Nothing unless the text has one of the four schemes, a host and a possible port.
    static std::optional<Url> TryParse(std::string_view text);

    /// Every byte but letters, digits and "-._~" as "%XX".
    static std::string EscapeData(std::string_view text);

    bool IsSecure() const { return scheme == "https" || scheme == "wss"; }
    bool HasNumericHost() const;
    /// "host:port", with brackets round an IPv6 address.
    std::string Authority() const;
    std::string ToString() const { return scheme + "://" + Authority() + path; }

    std::string scheme;
    std::string host;
    int port = 0;
    /// With its leading slash and any query; empty without one.
    std::string path;
};

} // namespace Engine
