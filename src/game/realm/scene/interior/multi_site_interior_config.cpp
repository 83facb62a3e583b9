/*
 * Maps a building's interior type to the address of its template, by turning the configured list
 * into an index after reading and answering lookups from that index.
 */
#include "game/realm/scene/interior/multi_site_interior_config.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void InteriorTemplateConfig::Describe(Fields<InteriorTemplateConfig>& fields) {
    fields.Add("interiorType", &InteriorTemplateConfig::interiorType)
        .Add("template", &InteriorTemplateConfig::templateAddress);
}

const std::string& MultiSiteInteriorConfig::GetTemplateAddressForInteriorType(int interiorType) const {
    const std::string* address = interiorTypeToTemplateAddress.Find(interiorType);
    // An entry with an empty address counts as no entry, so it gives the fallback too. The result
    // refers to a string inside this asset, so it must not outlive the asset.
    return address && !address->empty() ? *address : fallbackTemplateAddress;
}

void MultiSiteInteriorConfig::Describe(Fields<MultiSiteInteriorConfig>& fields) {
    fields.Add("fallbackTemplate", &MultiSiteInteriorConfig::fallbackTemplateAddress)
        .Add("templates", &MultiSiteInteriorConfig::templateConfigs)
        .AfterRead(&MultiSiteInteriorConfig::IndexTemplates);
}

void MultiSiteInteriorConfig::IndexTemplates() {
    for (const auto& [interiorType, address] : templateConfigs)
        interiorTypeToTemplateAddress.Set(interiorType, address);
}

const Registration multiSiteInteriorConfig([](TypeRegistry& types) { types.Add<MultiSiteInteriorConfig>(); });

} // namespace Pellory
