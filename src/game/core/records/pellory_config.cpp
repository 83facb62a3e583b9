/*
 * Describes the build's settings and holds the server configuration, which is loaded on first use.
 * That configuration is not among the described fields, because it comes from its own source or
 * from the setter.
 */
#include "game/core/records/pellory_config.h"

#include "engine/data/type_registry.h"
#include "net/remote_client_configuration.h"
#include "runtime/fields.h"

namespace Pellory {

void PelloryConfig::Describe(Fields<PelloryConfig>& fields) {
    fields.Add("techTreeDataModelVersion", &PelloryConfig::techTreeDataModelVersion)
        .Add("alwaysApplyTechTreeUpdates", &PelloryConfig::alwaysApplyTechTreeUpdates)
        .Add("addressablesGitHashOverride", &PelloryConfig::addressablesGitHashOverride);
}

const Ref<RemoteClientConfiguration>& PelloryConfig::ServerConfiguration() {
    if (!serverConfiguration)
        serverConfiguration = RemoteClientConfiguration::LoadShipped();
    // Returns a reference to the member, so a later SetServerConfiguration changes what the caller
    // sees. Copy the Ref to keep the old one.
    return serverConfiguration;
}

// Passing an empty Ref makes the next ServerConfiguration call load the shipped one again.
void PelloryConfig::SetServerConfiguration(Ref<RemoteClientConfiguration> configuration) {
    serverConfiguration = std::move(configuration);
}

const Registration pelloryConfig([](TypeRegistry& types) { types.Add<PelloryConfig>(); });

} // namespace Pellory
