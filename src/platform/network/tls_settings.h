#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Says how to check the certificate of a server. This check can't be turned off.
struct TlsSettings {
    /// The certificate to trust, in PEM format. If it is empty, the root certificates of the system are trusted.
    std::string certificate;
    /// The server name that the handshake sends, and that must be in the certificate. If it is empty, the host of the
    /// URL is used.
    std::string serverName;
};

} // namespace Engine
