#pragma once

#include "foundation/localization/localized_string.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/collections/widget_data_sorter.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Dropdown;
}

namespace Pellory {

/// The bar above a list of furniture that sorts and searches it. Its model has the texts of the search; the kit's
/// `FurnitureSorting` brings the controls.
class FurnitureSortingSection : public Widget {
public:
    struct SortingOptionEntry {
        static void Describe(Fields<SortingOptionEntry>& fields);

        LocalizedString label;
        /// Of the cells.
        std::string key;
    };

    void Setup(const ValueList& arguments = {}) override;

    void OpenSearchItem();
    void ToggleAscend();
    void ClearSearch() { UpdateSorterFilter("", /*refresh=*/true); }

    void UpdateSorterFilter(const std::string& text, bool refresh);
    void UpdateCollection();
    void UpdateAscendImage();
    /// False, after an alert, when nothing matches.
    bool OnSearchConfirmed(const std::string& text);
    void OnOptionChanged(int index);

    static void Describe(Fields<FurnitureSortingSection>& fields);

    /// The moment to fill the list anew, since what a search has dropped is gone from it.
    SceneEvent<> preCollectionSortingEvent{this};
    /// Asks for the cells that a search may find, which go into the list that it carries.
    SceneEvent<ValueList> dryRunDataEvent{this};

private:
    std::string TextOf(std::string_view key) const;

    std::vector<SortingOptionEntry> sortingOptions;
    Handle<Dropdown> dropdown;
    Handle<SceneNode> ascendTransform;
    Handle<SceneNode> clearSearchObject;
    /// Without one, `dataSorterSetupData` makes it.
    Handle<WidgetDataSorter> dataSorter;
    WidgetDataSorter::SetupData dataSorterSetupData;
    std::string dataSorterFilterKey;
    ViewLayerPair viewSearchItemPopup;
    Vector3 scaleAscend{1, -1, 1};
    Vector3 scaleDescend{1, 1, 1};
};

} // namespace Pellory
