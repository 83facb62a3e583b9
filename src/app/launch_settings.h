#pragma once

#include "net/remote_client_configuration.h"

namespace Nuvo {

/// Settings that apply until the process ends, even if the game restarts within it.
struct LaunchSettings {
    /// The configuration of the game server. It comes from the file that `--config` names, or else from the embedded
    /// local server.
    static inline Ref<RemoteClientConfiguration> serverConfiguration;
    /// The name under which earlier builds stored data for the embedded server. Empty if the game uses another server.
    static inline std::string formerServerName;
};

} // namespace Nuvo
