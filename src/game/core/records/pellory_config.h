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

    /// The shipped one, unless another has been set.
    const Ref<RemoteClientConfiguration>& ServerConfiguration();
    void SetServerConfiguration(Ref<RemoteClientConfiguration> configuration);

    /// The layout of the tables' records. Cached tables of another layout are not used.
    int techTreeDataModelVersion = 0;
    /// Apply an update of the tables even when its version is no newer.
    bool alwaysApplyTechTreeUpdates = IsDebugBuild();
    /// Unless empty, the asset build to use, whichever the server asks for.
    std::string addressablesGitHashOverride;

private:
    Ref<RemoteClientConfiguration> serverConfiguration;
};

} // namespace Pellory
