#pragma once

#include "net/remote_client_configuration.h"

namespace Nuvo {

/// Settings from the command line. They apply until the process ends, even if the game restarts within it.
struct LaunchSettings {
    /// The configuration that `--config` names, or else that of the embedded local server.
    static inline Ref<RemoteClientConfiguration> serverConfiguration;
    /// The name under which earlier builds stored data for the embedded server. Empty if the game uses another server.
    static inline std::string formerServerName;
};

} // namespace Nuvo
