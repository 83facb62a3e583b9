#pragma once

#include "game/research/records/attribute.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

class AttributeDisplayRuleExtensions {
public:
    /// Percentages and decimals are in basis points, and times in seconds. Without `format`, the bare number.
    static std::string ApplyRule(AttributeDisplayRule rule, float value, bool format = true);
};

class AttributeRenderOptionsExtensions {
public:
    /// The value as the player reads it.
    static std::string ApplyDisplayRule(const AttributeRenderOptions& options, float value, bool format = true);
    /// False for null.
    static bool ShouldDisplay(const Ref<AttributeRenderOptions>& options);
    /// The order of display: by falling category, then by sort order.
    static int CompareTo(const AttributeRenderOptions& options, const AttributeRenderOptions& other);
};

class AttributeViewExtensions {
public:
    /// That of the first attribute in the order of display which has one, or empty.
    static std::string GetAnyAttributeIcon(const AttributeValues& attributes);
};

} // namespace Pellory
