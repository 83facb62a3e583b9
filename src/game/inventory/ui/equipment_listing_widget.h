#pragma once

#include "ui/views/view_layer_pair.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Dropdown;
}

namespace Pellory {

/// Fills a list of furniture that the player can filter by slot and by name. The widget data must contain the keys that
/// `PopulateUserEquipmentWithFilterDictionary` sets.
class EquipmentListingWidget : public Widget {
public:
    /// The key under which the list finds its cells.
    static constexpr const char* LIST_KEY = "inventory_furniture_list";

    void Setup(const ListRef& arguments = {}) override;

    void OpenSearchItem();
    void ClearSearch() { UpdateSorterFilter("", /*updateNow=*/true); }
    void UpdateSorterFilter(const std::string& text, bool updateNow);
    void UpdateFilter();

    static void Describe(Fields<EquipmentListingWidget>& fields);

protected:
    void OnStart() override;

private:
    void OnOptionsChanged(const Value& options);
    void OnCellsChanged(const Value& newCells);
    /// Returns the cells of the selected slot whose names contain `text`.
    ListRef FilteredCells(const std::string& text) const;
    /// Applies the search text. If nothing matches it, shows an alert and returns false instead.
    bool OnSearchConfirmed(const std::string& text);
    std::string TextOf(std::string_view key) const;

    Handle<Dropdown> dropdown;
    Handle<WidgetModel> listWidgetModel;
    ViewLayerPair searchPopupView;
    Handle<SceneNode> clearSearchButton;
    std::string onUpdateFilterMethodKey;

    std::string shownMainGroup;
    std::vector<std::string> dropdownOptions;
    DictionaryRef cellsByOption;
    std::string searchText;
};

} // namespace Pellory
