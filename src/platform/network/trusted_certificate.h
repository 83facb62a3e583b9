#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// A certificate that the game trusts, even if no certificate authority has signed it.
struct TrustedCertificate {
    /// Reads the first certificate from a text in PEM format. The rest of the text is ignored.
    static TrustedCertificate Read(const std::string& text);

    /// The certificate in PEM format. Empty if `Read` has found none.
    std::string pem;
    /// The public key with its type and parameters, in DER format. A renewed certificate can have the same key.
    std::string publicKey;
};

} // namespace Engine
