/*
 * Turns attribute values into dictionaries for list cells: plain lists, comparisons between two
 * sets of values, lists per level and lists grouped by category. Names are looked up in the
 * attribute tables, and values become text through the display rule of the attribute's style. Some
 * lists take only attributes that pass `ShouldDisplay`, while others take every name that the
 * tables contain. `PopulateAttribute` writes the basic keys, `GetAttributeItem` wraps them into a
 * reusable cell, and the comparison and category lists build on that cell. Nothing is kept between
 * calls.
 */
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"

#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/common/attributes/attribute_view_extensions.h"
#include "game/common/ui/cell_list.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Returns how the attribute is shown. If the tables don't define this, it is shown under its own name.
Ref<AttributeRenderOptions> StyleOf(const AttributeView& attribute) {
    if (attribute.style)
        return attribute.style;
    // A new object on each call, so the attribute itself stays without a style.
    const auto plain = New<AttributeRenderOptions>();
    plain->name = attribute.name;
    return plain;
}

std::string IconOf(const AttributeRenderOptions& style) {
    return style.iconName.empty() ? AttributeWidgetDataFactory::EMPTY_ICON_ASSET : style.iconName;
}

struct ShownAttribute {
    std::string name;
    Ref<AttributeView> attribute;
};

/// Returns the attributes that players may see: first those of `first`, then those that only `second` contains.
std::vector<ShownAttribute> ShownAttributes(const AttributeValues& first, const AttributeValues& second = {}) {
    AttributeValues all = first;
    // Only the names of the merged values are used. With {a: 1, b: 2} and {b: 3, c: 4} the result
    // is a, b, c, and the 3 that replaces the 2 is not read.
    for (const auto& [name, value] : second)
        all.Set(name, value);

    std::vector<ShownAttribute> shown;
    for (const auto& [name, value] : all) {
        const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
        if (attribute && AttributeRenderOptionsExtensions::ShouldDisplay(attribute->style))
            shown.push_back({name, attribute});
    }
    return shown;
}

} // namespace

ListRef AttributeWidgetDataFactory::PopulateAttributeList(const AttributeValues& current,
                                                          const std::optional<AttributeValues>& next,
                                                          const std::optional<AttributeValues>& previous,
                                                          bool enableCountUpAnimation, bool hideAttributesWithoutIcons,
                                                          bool formatValues) {
    const ListRef cells;
    for (const auto& [name, attribute] : ShownAttributes(current, next.value_or(AttributeValues()))) {
        if (hideAttributesWithoutIcons && attribute->style->iconName.empty())
            continue;
        // Without a set of values there is no value at all, which hides the next number or lets
        // the first count start at 0. A set that lacks the name still gives the result of `Get`,
        // so a next number is shown.
        const auto valueIn = [&](const std::optional<AttributeValues>& values) {
            return values ? std::optional(values->Get(name)) : std::nullopt;
        };
        cells.Add(PopulateAttributeItem(*attribute, current.Get(name), valueIn(next), valueIn(previous),
                                        enableCountUpAnimation, formatValues));
    }
    return cells;
}

DictionaryRef AttributeWidgetDataFactory::PopulateAttributeItem(const AttributeView& attribute, float currentValue,
                                                                std::optional<float> nextValue,
                                                                std::optional<float> previousValue,
                                                                bool enableCountUpAnimation, bool formatValues) {
    const Ref<AttributeRenderOptions> style = StyleOf(attribute);
    const auto asText = [&](float value) {
        return AttributeRenderOptionsExtensions::ApplyDisplayRule(*style, value, formatValues);
    };
    // Compares the texts and not the numbers, so a change too small to be visible counts as none:
    // if the rule shows whole numbers, 10.2 and 10.4 don't differ. The animation data is null
    // unless a count-up is wanted, so both keys exist in each cell.
    const DictionaryRef item{{"attribute_icon", IconOf(*style)},
                             {"attribute_icon_enable", true},
                             {"attribute_name", style->name},
                             {"current_value", asText(currentValue)},
                             {"next_value", nextValue ? Value(asText(*nextValue)) : Value()},
                             {"next_value_enable", nextValue.has_value()},
                             {"next_value_differs", nextValue && asText(*nextValue) != asText(currentValue)},
                             {"current_count_up_animation_data", nullptr},
                             {"next_count_up_animation_data", nullptr}};
    if (enableCountUpAnimation) {
        // Makes the label count from `from` to `to`, instead of showing the text above.
        const auto addCountUp = [&](const std::string& label, float from, float to) {
            // Replaces the final text by the starting one, so that the end value isn't visible
            // before the count begins.
            item[label + "_value"] = asText(from);
            item[label + "_count_up_animation_data"] =
                DictionaryRef{{"start_value", from}, {"target_value", to}, {"render_style", style}};
        };
        // With previous 30, current 50 and next 80, the first label counts from 30 to 50 and the
        // second from 50 to 80. Without a previous value, the first count starts at 0.
        addCountUp("current", previousValue.value_or(0), currentValue);
        // Without a next value, this label is hidden.
        addCountUp("next", currentValue, nextValue.value_or(0));
    }
    return item;
}

// Each cell starts as a basic cell from `GetAttributeItem` and gets the keys of the comparison on
// top. An attribute only in `next` has an empty current text and no arrow. One only in `current`
// shows its old value on both sides if there is a next level, and otherwise no next value.
void AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(const ListRef& cells, const AttributeValues& current,
                                                                  const AttributeValues& next, bool hasNextLevel,
                                                                  const std::string& cellIdentifier,
                                                                  bool formatValues) {
    for (const auto& [name, attribute] : ShownAttributes(current, next)) {
        // At least one of the two values exists. `GetAttributeItem` writes the text of the given value as "value".
        const float* currentValue = current.Find(name);
        // Pointers tell a missing attribute from one whose value is 0.
        const float* nextValue = next.Find(name);
        const DictionaryRef cell =
            GetAttributeItem(attribute, currentValue ? *currentValue : *nextValue, /*locked=*/false, formatValues);
        // If there is a next level without this attribute, the value is shown as unchanged.
        const bool showsNext = nextValue || hasNextLevel;
        if (!cellIdentifier.empty())
            cell["cell_identifier"] = cellIdentifier;
        cell["attribute_name"] = attribute->style->name;
        // If only the next value exists, "value" holds that one and must not appear as the current
        // text.
        cell["current_value"] = currentValue ? cell.Get("value") : "";
        cell["next_value"] = AttributeRenderOptionsExtensions::ApplyDisplayRule(
            *attribute->style, nextValue ? *nextValue : *currentValue, formatValues);
        cell["next_value_enable"] = showsNext;
        cell["next_value_arrow_enable"] = currentValue && showsNext;
        cells.Add(cell);
    }
}

ListRef AttributeWidgetDataFactory::PopulateAttributeProgressionList(
    const Dictionary<int, AttributeValues>& attributesByLevel, int currentLevel,
    const std::string& levelHeaderCellIdentifier, const std::string& attributeCellIdentifier) {
    const CellList cells;
    for (const auto& [level, attributes] : attributesByLevel) {
        // With `currentLevel` 3, the levels 1 to 3 are completed and 4 isn't.
        const bool isCompleted = currentLevel >= level;
        cells.Add(levelHeaderCellIdentifier, {{"level_number", level}, {"is_completed", isCompleted}});
        for (const auto& [name, value] : attributes) {
            const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
            // Skips only names unknown to the tables. Hidden attributes do get a cell, because
            // `ShouldDisplay` isn't asked here.
            if (!attribute)
                continue;
            const Ref<AttributeRenderOptions> style = StyleOf(*attribute);
            cells.Add(attributeCellIdentifier,
                      {{"attribute_name", style->name},
                       {"attribute_value", AttributeRenderOptionsExtensions::ApplyDisplayRule(*style, value)},
                       {"is_completed", isCompleted}});
        }
    }
    return cells;
}

ListRef AttributeWidgetDataFactory::GetAttributesWidgetData(const AttributeValues& attributes, bool locked,
                                                            bool showCategoryHeaders, bool showCategoryFooters) {
    std::vector<ShownAttribute> shown = ShownAttributes(attributes);
    // The loop below opens a category whenever it differs from the one before, so the order must
    // keep the attributes of a category together. Otherwise, a category would appear more than
    // once.
    Sort(shown, [](const ShownAttribute& a, const ShownAttribute& b) {
        return AttributeRenderOptionsExtensions::CompareTo(*a.attribute->style, *b.attribute->style);
    });

    const ListRef cells;
    std::optional<std::string> openCategory;
    const auto closeCategory = [&] {
        if (openCategory && showCategoryFooters)
            cells.Add(GetCategoryFooter(*openCategory));
    };
    for (const auto& [name, attribute] : shown) {
        // Attributes without a category get no header if they come first.
        if (attribute->style->category != openCategory.value_or("")) {
            // Must run before `openCategory` changes, because the footer names the old category.
            // With both flags, the categories none, A, A, B give: cell, header A, cell, cell,
            // footer A, header B, cell, footer B.
            closeCategory();
            openCategory = attribute->style->category;
            if (showCategoryHeaders)
                cells.Add(GetCategoryHeader(*openCategory));
        }
        cells.Add(GetAttributeItem(attribute, attributes.Get(name), locked));
    }
    // The last category has no successor that would close it. If no category was opened, nothing
    // is added.
    closeCategory();
    return cells;
}

void AttributeWidgetDataFactory::PopulateAttributesWidgetData(const ListRef& cells, const AttributeValues& attributes,
                                                              bool locked) {
    for (const auto& [name, value] : attributes) {
        if (const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name))
            cells.Add(GetAttributeItem(attribute, value, locked));
    }
}

void AttributeWidgetDataFactory::PopulateAttribute(const DictionaryRef& widgetData, const AttributeView& attribute,
                                                   float value, bool locked, bool formatValues) {
    const Ref<AttributeRenderOptions> style = StyleOf(attribute);
    // The key stays the attribute's own name, whereas "name" is the one from its style.
    widgetData["key"] = attribute.name;
    widgetData["name"] = style->name;
    widgetData["icon_asset"] = IconOf(*style);
    widgetData["description"] = style->description;
    widgetData["value"] = AttributeRenderOptionsExtensions::ApplyDisplayRule(*style, value, formatValues);
    widgetData["locked"] = locked;
}

DictionaryRef AttributeWidgetDataFactory::GetAttributeItem(const Ref<AttributeView>& attribute, float value,
                                                           bool locked, bool formatValues) {
    // Refers to a shared dictionary, so `PopulateAttribute` fills this item in place.
    const DictionaryRef item;
    PopulateAttribute(item, *attribute, value, locked, formatValues);
    item["reuse_identifier"] = ATTRIBUTE_REUSE_IDENTIFIER;
    // A button in the cell can pass these parameters to its callback.
    item["bt_params"] = ListRef{attribute, value};
    return item;
}

DictionaryRef AttributeWidgetDataFactory::GetCategoryHeader(const std::string& category) {
    return {{"reuse_identifier", CATEGORY_HEADER_REUSE_IDENTIFIER}, {"category", category}};
}

DictionaryRef AttributeWidgetDataFactory::GetCategoryFooter(const std::string& category) {
    return {{"reuse_identifier", CATEGORY_FOOTER_REUSE_IDENTIFIER}, {"category", category}};
}

} // namespace Pellory
