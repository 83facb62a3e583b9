#pragma once

#include "runtime/value.h"

namespace Engine {
struct AppleIdCredential;
}

namespace Pellory {

/// The credentials of an external account, such as an Apple ID, to which players can be linked.
class ILinkServiceAuthentication {
public:
    virtual ~ILinkServiceAuthentication() = default;

    virtual DictionaryRef AsRemoteCallParams() const = 0;
};

struct AppleIdAuthentication final : ILinkServiceAuthentication {
    explicit AppleIdAuthentication(const AppleIdCredential& credential);

    DictionaryRef AsRemoteCallParams() const override;

    std::string appleIdToken;
    /// `firstName` and `lastName` are empty if the credential contains no name.
    std::string firstName;
    std::string lastName;
    std::string clientId;
};

struct NuvoIdAuthentication final : ILinkServiceAuthentication {
    NuvoIdAuthentication(std::string username, std::string password)
        : username(std::move(username)), password(std::move(password)) {}

    DictionaryRef AsRemoteCallParams() const override { return {{"username", username}, {"password", password}}; }

    /// The e-mail address.
    std::string username;
    std::string password;
};

} // namespace Pellory
