#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// A certificate that is trusted although no authority vouches for it.
struct TrustedCertificate {
    /// The first in a text in PEM form. Whatever else the text holds is not trusted.
    static TrustedCertificate Read(const std::string& text);

    /// Empty if there is none.
    std::string pem;
    /// With its kind and parameters, as bytes. A certificate that is renewed keeps it.
    std::string publicKey;
};

} // namespace Engine
