#pragma once

#include "engine/assets/asset.h"
#include "runtime/dictionary.h"
#include "runtime/fields.h"

namespace Pellory {

struct InteriorTemplateConfig {
    int interiorType = 0;
    std::string templateAddress;

    static void Describe(Fields<InteriorTemplateConfig>& fields);
};

/// Defines which interior is loaded for each type of building.
class MultiSiteInteriorConfig final : public Asset {
public:
    /// Returns the address of the interior's template. It is empty if buildings of this type have no interior: their
    /// sites are then shown in a list.
    const std::string& GetTemplateAddressForInteriorType(int interiorType) const;

    static void Describe(Fields<MultiSiteInteriorConfig>& fields);

private:
    void IndexTemplates();

    std::string fallbackTemplateAddress;
    /// If several entries have the same type, the last one is used.
    std::vector<InteriorTemplateConfig> templateConfigs;
    Dictionary<int, std::string> interiorTypeToTemplateAddress;
};

} // namespace Pellory
