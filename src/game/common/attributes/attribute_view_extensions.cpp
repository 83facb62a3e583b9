/*
 * Turns attribute values into text for the player, and picks one icon to stand for a set of
 * attributes. A value is first divided by the scalar of its render options and then formatted by
 * their display rule. For the icon, the attributes are looked up by name, filtered by whether they
 * are displayed, and sorted in display order.
 */
#include "game/common/attributes/attribute_view_extensions.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {

std::string AttributeDisplayRuleExtensions::ApplyRule(AttributeDisplayRule rule, float value, bool format) {
    // This comes before the switch, so even `DisplayNothing` yields a number if `format` is false.
    if (!format)
        return Format("{0}", value); // The plain number.

    constexpr float basisPoints = 10'000;
    const auto formatShortened = [](float number) {
        return LocalizationUtility::FormatDouble(number, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
    };
    using enum AttributeDisplayRule;
    switch (rule) {
    case DisplayPercent: return LocalizationUtility::FormatPercentage(value / basisPoints);
    // For 2500, this puts a plus sign before the text for 0.25. Zero gets no sign.
    case DisplayPercentSigned: return (value > 0 ? "+" : "") + ApplyRule(DisplayPercent, value);
    case DisplayDecimal: return formatShortened(value / basisPoints);
    case DisplayNothing: return {};
    // Fractions of a second are dropped: 90.9 is shown as 90 seconds.
    case DisplayTime: return LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(FloorToInt(value));
    case DisplayRate:
    case DisplayUnscaledDecimal: return formatShortened(value);
    // A value of 0.5 becomes 30 here and 1800 under the next rule, so both expect a rate per
    // second.
    case DisplayRateMinutes: return formatShortened(value * 60);
    case DisplayRateHours: return formatShortened(value * 3600);
    case DisplayUnlock: return LocalizedString(value > 0 ? "UNLOCKED" : "LOCKED");
    default:
        // A plain cast would be undefined behavior for a float that doesn't fit into `int64_t`.
        return LocalizationUtility::FormatDecimal(SaturatingCast<int64_t>(value), /*shortenDecimal=*/true,
                                                  /*shortenToKilo=*/true);
    }
}

std::string AttributeRenderOptionsExtensions::ApplyDisplayRule(const AttributeRenderOptions& options, float value,
                                                               bool format) {
    // A scalar of 0 counts as 1, which avoids a division by zero. A value of 500 becomes 5 with a
    // scalar of 100, and stays 500 with a scalar of 0. The division also applies to the
    // unformatted number.
    const float scalar = options.displayScalar != 0 ? options.displayScalar : 1;
    return AttributeDisplayRuleExtensions::ApplyRule(options.displayRule, value / scalar, format);
}

bool AttributeRenderOptionsExtensions::ShouldDisplay(const Ref<AttributeRenderOptions>& options) {
    return options && options->displayRule != AttributeDisplayRule::DisplayNothing;
}

int AttributeRenderOptionsExtensions::CompareTo(const AttributeRenderOptions& options,
                                                const AttributeRenderOptions& other) {
    // Sorts by category in descending order, unless `options` has none, and then by `sortOrder`.
    const int byCategory = options.category.empty() ? 0 : Compare(other.category, options.category);
    // Within one category, a `sortOrder` of 2 comes before 5.
    return byCategory != 0 ? byCategory : Compare(options.sortOrder, other.sortOrder);
}

std::string AttributeViewExtensions::GetAnyAttributeIcon(const AttributeValues& attributes) {
    std::vector<Ref<AttributeRenderOptions>> styles;
    // Only the names matter here, so an attribute whose value is 0 can supply the icon too.
    for (const auto& [name, value] : attributes) {
        const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
        // `ShouldDisplay` also rejects a null style, so it must be checked before `iconName` is
        // read.
        if (attribute && AttributeRenderOptionsExtensions::ShouldDisplay(attribute->style) &&
            !attribute->style->iconName.empty())
            styles.push_back(attribute->style);
    }
    // Returns the icon of the first displayed attribute that has one.
    Sort(styles, [](const auto& a, const auto& b) { return AttributeRenderOptionsExtensions::CompareTo(*a, *b); });
    return styles.empty() ? "" : styles.front()->iconName;
}

} // namespace Pellory
