#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/value.h"

namespace Pellory {

struct AttributeView;

/// Creates the cells of lists that show attribute values. Names in an `AttributeValues` that the tables don't contain
/// get no cell.
///
/// If `formatValues` is false, the values are plain numbers, without a unit.
class AttributeWidgetDataFactory {
public:
    static constexpr const char* EMPTY_ICON_ASSET = "UI/Images/Shared/empty";
    static constexpr const char* ATTRIBUTE_REUSE_IDENTIFIER = "attribute";
    static constexpr const char* CATEGORY_HEADER_REUSE_IDENTIFIER = "header";
    static constexpr const char* CATEGORY_FOOTER_REUSE_IDENTIFIER = "footer";

    /// Returns a cell ("Common/AttributeCell") for each attribute that players may see. The cell shows the attribute's
    /// value in `current` and, if given, in `next`. With `enableCountUpAnimation`, the first number counts up from the
    /// value in `previous`, and the second one from the value in `current`.
    static ListRef PopulateAttributeList(const AttributeValues& current,
                                         const std::optional<AttributeValues>& next = {},
                                         const std::optional<AttributeValues>& previous = {},
                                         bool enableCountUpAnimation = false, bool hideAttributesWithoutIcons = false,
                                         bool formatValues = true);
    static DictionaryRef PopulateAttributeItem(const AttributeView& attribute, float currentValue,
                                               std::optional<float> nextValue = {},
                                               std::optional<float> previousValue = {},
                                               bool enableCountUpAnimation = false, bool formatValues = true);

    /// Adds cells that compare the attributes before and after an upgrade, for "Common/AttributeDiffCell".
    static void PopulateAttributesDiffWidgetData(const ListRef& cells, const AttributeValues& current,
                                                 const AttributeValues& next, bool hasNextLevel,
                                                 const std::string& cellIdentifier = {}, bool formatValues = true);

    /// Returns a header cell for each level, followed by the cells of all attributes of this level.
    static ListRef PopulateAttributeProgressionList(const Dictionary<int, AttributeValues>& attributesByLevel,
                                                    int currentLevel, const std::string& levelHeaderCellIdentifier,
                                                    const std::string& attributeCellIdentifier);

    /// Returns cells for the attributes that players may see, in the order of display.
    static ListRef GetAttributesWidgetData(const AttributeValues& attributes, bool locked, bool showCategoryHeaders,
                                           bool showCategoryFooters);
    /// Adds a cell for each attribute, in the order of `attributes`. This includes attributes that are normally hidden
    /// from players.
    static void PopulateAttributesWidgetData(const ListRef& cells, const AttributeValues& attributes, bool locked);

    /// Writes the keys "key", "name", "icon_asset", "description", "value" and "locked".
    static void PopulateAttribute(const DictionaryRef& widgetData, const AttributeView& attribute, float value,
                                  bool locked = false, bool formatValues = true);
    static DictionaryRef GetAttributeItem(const Ref<AttributeView>& attribute, float value, bool locked = false,
                                          bool formatValues = true);
    static DictionaryRef GetCategoryHeader(const std::string& category);
    static DictionaryRef GetCategoryFooter(const std::string& category);
};

} // namespace Pellory
