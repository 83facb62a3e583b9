#pragma once

#include "game/research/records/attribute.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

class AttributeDisplayRuleExtensions {
public:
    /// Returns `value` as text for the player. `value` must be in basis points (10,000 are 100 %) for percentages and
    /// `DisplayDecimal`, and in seconds for `DisplayTime`. If `format` is false, returns the plain number.
    static std::string ApplyRule(AttributeDisplayRule rule, float value, bool format = true);
};

class AttributeRenderOptionsExtensions {
public:
    /// Divides the value by the `displayScalar` of `options`, and returns it as text for the player.
    static std::string ApplyDisplayRule(const AttributeRenderOptions& options, float value, bool format = true);
    /// Whether the player sees attributes with these options. Returns false if `options` is null.
    static bool ShouldDisplay(const Ref<AttributeRenderOptions>& options);
    /// Compares two attributes for the order in which players see them: by category in descending order, then by sort
    /// order. If `options` has no category, only the sort order counts.
    static int CompareTo(const AttributeRenderOptions& options, const AttributeRenderOptions& other);
};

class AttributeViewExtensions {
public:
    /// Returns the icon of the first displayed attribute that has an icon. Returns an empty text if there is none.
    static std::string GetAnyAttributeIcon(const AttributeValues& attributes);
};

} // namespace Pellory
