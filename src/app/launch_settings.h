#pragma once

#include "net/remote_client_configuration.h"

namespace Nuvo {

/// What the command line decided, for the application objects of this process.
struct LaunchSettings {
    /// From `--config`, or leading to the embedded local server.
    static inline Ref<RemoteClientConfiguration> serverConfiguration;
    /// By which earlier builds knew the embedded server. Empty when another is played on.
    static inline std::string formerServerName;
};

} // namespace Nuvo
