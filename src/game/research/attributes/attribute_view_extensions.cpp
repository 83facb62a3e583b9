/*
 * Ranks the display options of attributes and uses this order to pick one icon for a set of
 * attributes.
 */
#include "game/research/attributes/attribute_view_extensions.h"

#include "game/research/attributes/attribute_tech_tree_utils.h"
#include "runtime/sort.h"

namespace Pellory {

bool AttributeRenderOptionsExtensions::ShouldDisplay(const Ref<AttributeRenderOptions>& options) {
    return options && options->displayRule != AttributeDisplayRule::DisplayNothing;
}

int AttributeRenderOptionsExtensions::CompareTo(const AttributeRenderOptions& options,
                                                const AttributeRenderOptions& other) {
    // The operands are swapped for a falling order, so category "b" comes before "a". Within one
    // category, sort order 1 comes before 2.
    const int byCategory = options.category.empty() ? 0 : Compare(other.category, options.category);
    return byCategory != 0 ? byCategory : Compare(options.sortOrder, other.sortOrder);
}

std::string AttributeViewExtensions::GetAnyAttributeIcon(const AttributeValues& attributes) {
    std::vector<Ref<AttributeRenderOptions>> styles;
    for (const auto& [name, value] : attributes) {
        const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
        // Attributes that are unknown, hidden or without an icon drop out before the sort, so the
        // first style left has an icon.
        if (attribute && AttributeRenderOptionsExtensions::ShouldDisplay(attribute->style) &&
            !attribute->style->iconName.empty())
            styles.push_back(attribute->style);
    }
    Sort(styles, [](const auto& a, const auto& b) { return AttributeRenderOptionsExtensions::CompareTo(*a, *b); });
    return styles.empty() ? "" : styles.front()->iconName;
}

} // namespace Pellory
