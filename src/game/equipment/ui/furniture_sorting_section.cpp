#include "game/equipment/ui/furniture_sorting_section.h"

#include "engine/controls/dropdown.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/collection_widget.h"

namespace Pellory {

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

} // namespace Pellory
