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

/// Which interior stands behind the door of each type of building.
class MultiSiteInteriorConfig final : public Asset {
public:
    /// Empty for a type that has no scene, whose sites are shown in a list instead.
    const std::string& GetTemplateAddressForInteriorType(int interiorType) const;

    static void Describe(Fields<MultiSiteInteriorConfig>& fields);

private:
    void IndexTemplates();

    std::string fallbackTemplateAddress;
    /// Of several for a type, the last counts.
    std::vector<InteriorTemplateConfig> templateConfigs;
    Dictionary<int, std::string> interiorTypeToTemplateAddress;
};

} // namespace Pellory
