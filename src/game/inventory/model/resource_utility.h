#pragma once

#include "game/inventory/records/resource.h"

#include <utility>

namespace Pellory {

/// An amount of a resource, as it is handed to widgets.
struct ResourceDataSource : Object {
    ResourceDataSource(ResourceType resourceType, uint64_t amount) : resourceType(resourceType), amount(amount) {}

    ResourceType resourceType;
    uint64_t amount;
};

/// Resources and their costs as screens show them. A resource that the tables lack has empty names.
class ResourceUtility {
public:
    /// "res1".
    static std::string GetWidgetDataKey(ResourceType type);
    /// "RES1".
    static std::string GetNavigationLinkValue(ResourceType type) { return EnumName(type); }

    static std::string GetResourceName(int type);
    static std::string GetResourceName(ResourceType type) { return GetResourceName(static_cast<int>(type)); }
    static std::string GetResourceAssetName(int type);
    static std::string GetResourceAssetName(ResourceType type) { return GetResourceAssetName(static_cast<int>(type)); }
    static std::string GetIconName(ResourceType type) { return GetResourceAssetName(type); }

    /// The largest share of a cost; of equal ones, the first.
    static std::pair<ResourceType, int> GetResourceTypeAndCost(int res1, int res2, int res3, int res4);
    static ResourceType GetResourceTypeFromCost(int res1, int res2, int res3, int res4) {
        return GetResourceTypeAndCost(res1, res2, res3, res4).first;
    }

    /// "250 Timber, 40 Snacks", or "None".
    static std::string GetResourceCostFormatted(const Dictionary<ResourceType, int>& cost);
    static std::string FormatAmount(ResourceType type, const std::string& amount);
};

} // namespace Pellory
