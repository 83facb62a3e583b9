#pragma once

#include "foundation/singletons/singleton_scriptable_object.h"
#include "platform/build_info.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {
struct RemoteClientConfiguration;
}

namespace Pellory {

/// The settings that ship with the build.
class PelloryConfig : public SingletonScriptableObject<PelloryConfig> {
public:
    static constexpr const char* CONFIG_ASSET_PATH = "Settings/PelloryConfig";

    static void Describe(Fields<PelloryConfig>& fields);

    /// Returns the configuration of the connection to the server. It is the one from `SetServerConfiguration`, or else
    /// the one that ships with the build.
    const Ref<RemoteClientConfiguration>& ServerConfiguration();
    void SetServerConfiguration(Ref<RemoteClientConfiguration> configuration);

    /// The version of the layout of the tables' records. Cached tables with another version are not used.
    int techTreeDataModelVersion = 0;
    /// Whether to apply an update of the tables even if its version is not higher than that of the client's tables.
    bool alwaysApplyTechTreeUpdates = IsDebugBuild();
    /// The hash of the asset build to use. If it is empty, the server can choose the build.
    std::string addressablesGitHashOverride;

private:
    Ref<RemoteClientConfiguration> serverConfiguration;
};

} // namespace Pellory
