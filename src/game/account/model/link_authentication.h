#pragma once

#include "runtime/value.h"

namespace Engine {
struct AppleIdCredential;
}

namespace Pellory {

/// An outside identity to which a game account can be tied.
class ILinkServiceAuthentication {
public:
    virtual ~ILinkServiceAuthentication() = default;

    virtual ValueDictionary AsRemoteCallParams() const = 0;
};

struct AppleIdAuthentication final : ILinkServiceAuthentication {
    explicit AppleIdAuthentication(const AppleIdCredential& credential);

    ValueDictionary AsRemoteCallParams() const override;

    std::string appleIdToken;
    /// Both are empty when the credential has no name.
    std::string firstName;
    std::string lastName;
    std::string clientId;
};

struct NuvoIdAuthentication final : ILinkServiceAuthentication {
    NuvoIdAuthentication(std::string username, std::string password)
        : username(std::move(username)), password(std::move(password)) {}

    ValueDictionary AsRemoteCallParams() const override { return {{"username", username}, {"password", password}}; }

    /// The e-mail address.
    std::string username;
    std::string password;
};

} // namespace Pellory
