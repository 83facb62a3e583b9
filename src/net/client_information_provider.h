#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>

namespace Nuvo {

/// Gives the remote client information about the application, for the headers of requests and for the login.
class IClientInformationProvider {
public:
    virtual ~IClientInformationProvider() = default;

    /// Null before the login.
    virtual std::optional<std::string> AccessToken() const = 0;
    virtual std::string BundleId() const = 0;
    virtual int ChannelId() const = 0;
    virtual std::string ClientId() const = 0;
    /// The language that the player has chosen. Empty if the player hasn't chosen one.
    virtual std::string Locale() const = 0;
    virtual std::string PackageName() const = 0;
    virtual std::string Version() const = 0;
    virtual std::string ClientVersion() const = 0;
};

} // namespace Nuvo
