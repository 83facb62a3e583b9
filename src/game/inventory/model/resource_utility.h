#pragma once

#include "game/inventory/records/resource.h"

#include <utility>

namespace Pellory {

/// An amount of one resource, as a value in widget data.
struct ResourceDataSource : Object {
    ResourceDataSource(ResourceType resourceType, uint64_t amount) : resourceType(resourceType), amount(amount) {}

    ResourceType resourceType;
    uint64_t amount;
};

/// Texts and pictures with which screens show resources and costs. They are empty for a resource that the tables lack.
class ResourceUtility {
public:
    /// Returns the key for this resource in widget data, such as "res1".
    static std::string GetWidgetDataKey(ResourceType type);
    /// Returns the name that identifies the resource in a `NavigationLink`, such as "RES1".
    static std::string GetNavigationLinkValue(ResourceType type) { return EnumName(type); }

    static std::string GetResourceName(int type);
    static std::string GetResourceName(ResourceType type) { return GetResourceName(static_cast<int>(type)); }
    static std::string GetResourceAssetName(int type);
    static std::string GetResourceAssetName(ResourceType type) { return GetResourceAssetName(static_cast<int>(type)); }
    static std::string GetIconName(ResourceType type) { return GetResourceAssetName(type); }

    /// Returns the resource with the largest amount in the cost, and this amount. If several amounts are equally large,
    /// returns the first one.
    static std::pair<ResourceType, int> GetResourceTypeAndCost(int res1, int res2, int res3, int res4);
    static ResourceType GetResourceTypeFromCost(int res1, int res2, int res3, int res4) {
        return GetResourceTypeAndCost(res1, res2, res3, res4).first;
    }

    /// Returns a text such as "250 Timber, 40 Snacks". Returns "None" if there is no cost.
    static std::string GetResourceCostFormatted(const Dictionary<ResourceType, int>& cost);
    static std::string FormatAmount(ResourceType type, const std::string& amount);
};

} // namespace Pellory
