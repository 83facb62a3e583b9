#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// How a server's certificate is verified. It always is.
struct TlsSettings {
    /// The one to trust, in PEM form, in place of the system's roots.
    std::string certificate;
    /// The name that the handshake presents and the certificate must bear, in place of the URL's host.
    std::string serverName;
};

} // namespace Engine
