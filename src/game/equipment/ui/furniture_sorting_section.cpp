#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/collection_widget.h"
#include "ui/widgets/collections/widget_data_sorter.h"
#include "ui/widgets/widget.h"

namespace Pellory {
namespace {

/// The bar above a list of furniture, with controls for sorting and searching the list. The template `FurnitureSorting`
/// in `data/kit/furniture.xml` creates the controls.
class FurnitureSortingSection : public Widget {
public:
    struct SortingOptionEntry {
        static void Describe(Fields<SortingOptionEntry>& fields);

        LocalizedString label;
        /// The list is sorted by the values that its cells have under this key.
        std::string key;
    };

    void Setup(const ListRef& arguments = {}) override;

    void OpenSearchItem();
    void ToggleAscend();
    void ClearSearch() { UpdateSorterFilter("", /*refresh=*/true); }

    void UpdateSorterFilter(const std::string& text, bool refresh);
    void UpdateCollection();
    void UpdateAscendImage();
    bool HasResults(const std::string& text);
    /// Filters the list by `text`. If no cell matches, leaves the list unchanged, shows an alert and returns false.
    bool OnSearchConfirmed(const std::string& text);
    void OnOptionChanged(int index);

    static void Describe(Fields<FurnitureSortingSection>& fields);

    /// Invoked to fill the list again before this bar sorts or filters it. Otherwise, the cells that an earlier search
    /// has removed would be missing.
    SceneEvent<> beforeSorting{this};
    /// Invoked to find out whether a search has any results, before the list is filtered. The populator must add the
    /// cells of the whole list to the argument, including those that an earlier search has removed.
    SceneEvent<ListRef> collectCellsToSearch{this};

private:
    std::string TextOf(std::string_view key) const;

    std::vector<SortingOptionEntry> sortingOptions;
    Handle<Dropdown> dropdown;
    Handle<SceneNode> ascendTransform;
    Handle<SceneNode> clearSearchButton;
    /// Sorts and filters the list. If the view's XML doesn't set this, `Setup` creates it from `sorterSettings`.
    Handle<WidgetDataSorter> dataSorter;
    WidgetDataSorter::SetupData sorterSettings;
    std::string searchedTextKey;
    ViewLayerPair searchPopupView;
    Vector3 scaleAscend{1, -1, 1};
    Vector3 scaleDescend{1, 1, 1};
};

} // namespace

void FurnitureSortingSection::Setup(const ListRef&) {
    std::vector<std::string> labels;
    for (const SortingOptionEntry& option : sortingOptions)
        labels.push_back(option.label);
    dropdown->SetOptions(labels);
    // A widget's `Setup` may run again later, but the listener must only be added once.
    dropdown->onValueChanged.Remove({this, &FurnitureSortingSection::OnOptionChanged});
    dropdown->onValueChanged.Add({this, &FurnitureSortingSection::OnOptionChanged});

    // Creates the sorter, unless the view's XML or an earlier `Setup` has set it.
    if (!dataSorter) {
        dataSorter = sorterSettings.Setup();
        dataSorter->SetSortKey(sortingOptions.at(0).key);
        dataSorter->SetFilterKey(searchedTextKey);
    }
    UpdateAscendImage();
    UpdateSorterFilter("", /*refresh=*/false);
}

void FurnitureSortingSection::UpdateAscendImage() {
    const bool isAscending = dataSorter->GetOrdering();
    ascendTransform->SetLocalScale(isAscending ? scaleAscend : scaleDescend);
}

void FurnitureSortingSection::UpdateSorterFilter(const std::string& text, bool refresh) {
    dataSorter->SetFilterValue(text);
    clearSearchButton->SetActive(!IsBlank(text));
    if (refresh)
        UpdateCollection();
}

void FurnitureSortingSection::UpdateCollection() {
    beforeSorting.Invoke();
    dataSorter->UpdateCollection();
}

void FurnitureSortingSection::OnOptionChanged(int index) {
    dataSorter->SetSortKey(sortingOptions.at(index).key);
    UpdateCollection();
}

void FurnitureSortingSection::ToggleAscend() {
    dataSorter->ToggleOrdering();
    UpdateAscendImage();
    UpdateCollection();
}

void FurnitureSortingSection::OpenSearchItem() {
    ViewManager::Instance().PresentView(
        searchPopupView,
        SearchItemPopupPopulator::BuildArgs(TextOf("search_popup_title"), TextOf("search_popup_description"),
                                            {this, &FurnitureSortingSection::OnSearchConfirmed}));
}

bool FurnitureSortingSection::HasResults(const std::string& text) {
    // The populator adds the cells to `cells`, including those that an earlier search has removed from the list. The
    // dry run then filters them without changing what is shown.
    const ListRef cells;
    collectCellsToSearch.Invoke(cells);
    return !dataSorter->DryRunUpdateCollection(cells, searchedTextKey, text).empty();
}

bool FurnitureSortingSection::OnSearchConfirmed(const std::string& text) {
    if (!IsBlank(text) && !HasResults(text)) {
        AlertPopupController::Instance().Show(TextOf("search_popup_title"), TextOf("search_popup_no_results"),
                                              LocalizedString("Continue"));
        // Keeps the search popup open, so that the player can change the text.
        return false;
    }
    UpdateSorterFilter(text, /*refresh=*/true);
    return true;
}

std::string FurnitureSortingSection::TextOf(std::string_view key) const {
    return GetModel()->Data().Get(key).ToString();
}

void FurnitureSortingSection::SortingOptionEntry::Describe(Fields<SortingOptionEntry>& fields) {
    fields.Add("label", &SortingOptionEntry::label).Add("key", &SortingOptionEntry::key);
}

void FurnitureSortingSection::Describe(Fields<FurnitureSortingSection>& fields) {
    using Self = FurnitureSortingSection;
    fields.Inherit<Widget>()
        .Add("sortingOptions", &Self::sortingOptions)
        .Add("dropdown", &Self::dropdown)
        .Add("ascendTransform", &Self::ascendTransform)
        .Add("clearSearchObject", &Self::clearSearchButton)
        .Add("dataSorter", &Self::dataSorter)
        .Add("dataSorterSetupData", &Self::sorterSettings)
        .Add("filterKey", &Self::searchedTextKey)
        .Add("searchView", &Self::searchPopupView)
        // For each of the next two events, the view's XML can name a method. `HasResults` invokes the second event for
        // a dry run of the search, which doesn't change the list.
        .Add("beforeSorting", &Self::beforeSorting)
        .Add("dryRun", &Self::collectCellsToSearch);
}

const Registration furnitureSortingSection([](TypeRegistry& types) {
    types.Add<FurnitureSortingSection>()
        .Method("OpenSearchItem", &FurnitureSortingSection::OpenSearchItem)
        .Method("ToggleAscend", &FurnitureSortingSection::ToggleAscend)
        .Method("ClearSearch", &FurnitureSortingSection::ClearSearch);
});

} // namespace Pellory
