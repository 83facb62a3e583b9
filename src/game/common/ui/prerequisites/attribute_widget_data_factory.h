#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/value.h"

namespace Pellory {

struct AttributeView;

/// Turns attribute values into the cells of a list. An attribute that the tables lack has no cell.
class AttributeWidgetDataFactory {
public:
    static constexpr const char* EMPTY_ICON_ASSET = "UI/Images/Shared/empty";
    static constexpr const char* ATTRIBUTE_REUSE_IDENTIFIER = "attribute";
    static constexpr const char* CATEGORY_HEADER_REUSE_IDENTIFIER = "header";
    static constexpr const char* CATEGORY_FOOTER_REUSE_IDENTIFIER = "footer";

    /// The usual list, for "Common/AttributeCell": what is shown of `current`, then what only `next` has.
    /// With `enableCountUpAnimation` the current values count up from `previous`, and the next from the current.
    static ValueList PopulateAttributeList(const AttributeValues& current,
                                           const std::optional<AttributeValues>& next = {},
                                           const std::optional<AttributeValues>& previous = {},
                                           bool enableCountUpAnimation = false, bool hideAttributesWithoutIcons = false,
                                           bool format = true);
    static ValueDictionary PopulateAttributeItem(const AttributeView& attribute, float currentValue,
                                                 std::optional<float> nextValue = {},
                                                 std::optional<float> previousValue = {},
                                                 bool enableCountUpAnimation = false, bool format = true);

    /// Adds an upgrade's before and after, for "Common/AttributeDiffCell". What only `current` has stays as it is.
    static void PopulateAttributesDiffWidgetData(const ValueList& cells, const AttributeValues& current,
                                                 const AttributeValues& next, bool doesNextAttributeSourceExist,
                                                 const std::string& cellIdentifier = {}, bool format = true);

    /// A header for each level, lowest first, and all its attributes beneath it.
    static ValueList PopulateAttributeProgressionList(const Dictionary<int, AttributeValues>& attributesByLevel,
                                                      int currentLevel, const std::string& levelHeaderCellIdentifier,
                                                      const std::string& attributeCellIdentifier);

    /// Items of what is shown, in the order of display.
    static ValueList GetAttributesWidgetData(const AttributeValues& attributes, bool locked, bool showCategoryHeaders,
                                             bool showCategoryFooters);
    /// Adds an item for each, in their own order, whatever their display rule.
    static void PopulateAttributesWidgetData(const ValueList& cells, const AttributeValues& attributes, bool locked);

    /// Writes "key", "name", "icon_asset", "description", "value" and "locked".
    static void PopulateAttribute(const ValueDictionary& widgetData, const AttributeView& attribute, float value,
                                  bool locked = false, bool format = true);
    static ValueDictionary GetAttributeItem(const Ref<AttributeView>& attribute, float value, bool locked = false,
                                            bool format = true);
    static ValueDictionary GetCategoryHeader(const std::string& category);
    static ValueDictionary GetCategoryFooter(const std::string& category);
};

} // namespace Pellory
