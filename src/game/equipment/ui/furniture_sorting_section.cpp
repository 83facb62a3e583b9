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

} // namespace

void FurnitureSortingSection::Setup(const ValueList&) {
    std::vector<std::string> labels;
    for (const SortingOptionEntry& option : sortingOptions)
        labels.push_back(option.label);
    dropdown->SetOptions(labels);
    dropdown->onValueChanged.Remove({this, &FurnitureSortingSection::OnOptionChanged});
    dropdown->onValueChanged.Add({this, &FurnitureSortingSection::OnOptionChanged});

    if (!dataSorter) {
        dataSorter = dataSorterSetupData.Setup();
        dataSorter->SetSortKey(sortingOptions.at(0).key);
        dataSorter->SetFilterKey(dataSorterFilterKey);
    }
    UpdateAscendImage();
    UpdateSorterFilter("", /*refresh=*/false);
}

void FurnitureSortingSection::UpdateAscendImage() {
    ascendTransform->SetLocalScale(dataSorter->GetOrdering() ? scaleAscend : scaleDescend);
}

void FurnitureSortingSection::UpdateSorterFilter(const std::string& text, bool refresh) {
    dataSorter->SetFilterValue(text);
    clearSearchObject->SetActive(!IsBlank(text));
    if (refresh)
        UpdateCollection();
}

void FurnitureSortingSection::UpdateCollection() {
    preCollectionSortingEvent.Invoke();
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
        viewSearchItemPopup,
        SearchItemPopupPopulator::BuildArgs(TextOf("search_popup_title"), TextOf("search_popup_description"),
                                            {this, &FurnitureSortingSection::OnSearchConfirmed}));
}

bool FurnitureSortingSection::OnSearchConfirmed(const std::string& text) {
    if (!IsBlank(text)) {
        const ValueList cells;
        dryRunDataEvent.Invoke(cells);
        if (dataSorter->DryRunUpdateCollection(cells, dataSorterFilterKey, text).empty()) {
            AlertPopupController::Instance().Show(TextOf("search_popup_title"), TextOf("search_popup_no_results"),
                                                  LocalizedString("Continue"));
            return false;
        }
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
        .Add("clearSearchObject", &Self::clearSearchObject)
        .Add("dataSorter", &Self::dataSorter)
        .Add("dataSorterSetupData", &Self::dataSorterSetupData)
        .Add("filterKey", &Self::dataSorterFilterKey)
        .Add("searchView", &Self::viewSearchItemPopup)
        .Add("beforeSorting", &Self::preCollectionSortingEvent)
        .Add("dryRun", &Self::dryRunDataEvent);
}

const Registration furnitureSortingSection([](TypeRegistry& types) {
    types.Add<FurnitureSortingSection>()
        .Method("OpenSearchItem", &FurnitureSortingSection::OpenSearchItem)
        .Method("ToggleAscend", &FurnitureSortingSection::ToggleAscend)
        .Method("ClearSearch", &FurnitureSortingSection::ClearSearch);
});

} // namespace Pellory
