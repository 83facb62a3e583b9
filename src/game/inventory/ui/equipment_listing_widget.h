#pragma once

#include "ui/views/view_layer_pair.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Dropdown;
}

namespace Pellory {

/// Filters a page of furniture by slot and by name, and feeds the list beneath it. Its model has the keys of
/// `PopulateUserEquipmentWithFilterDictionary`.
class EquipmentListingWidget : public Widget {
public:
    /// Where the list finds its cells.
    static constexpr const char* LIST_KEY = "inventory_furniture_list";

    void Setup(const ValueList& arguments = {}) override;

    void OpenSearchItem();
    void ClearSearch() { UpdateSorterFilter("", /*updateNow=*/true); }
    void UpdateSorterFilter(const std::string& text, bool updateNow);
    void UpdateFilter();

    static void Describe(Fields<EquipmentListingWidget>& fields);

protected:
    void OnStart() override;

private:
    void OnOptionsChanged(const Value& options);
    void OnCellsChanged(const Value& cellsByOption);
    /// Those of the chosen slot whose name has that text in it.
    ValueList FilteredCells(const std::string& text) const;
    /// False, after an alert, when nothing matches.
    bool OnSearchConfirmed(const std::string& text);
    std::string TextOf(std::string_view key) const;

    Handle<Dropdown> dropdown;
    Handle<WidgetModel> listWidgetModel;
    ViewLayerPair viewSearchItemPopup;
    Handle<SceneNode> clearSearchObject;
    std::string onUpdateFilterMethodKey;

    std::string shownMainGroup;
    std::vector<std::string> dropdownOptions;
    ValueDictionary userEquipmentDict;
    std::string filterValue;
};

} // namespace Pellory
