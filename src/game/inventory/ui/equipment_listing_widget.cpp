#include "game/inventory/ui/equipment_listing_widget.h"

#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "game/equipment/model/equipment_listing_config.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {

void EquipmentListingWidget::Describe(Fields<EquipmentListingWidget>& fields) {
    using Self = EquipmentListingWidget;
    fields.Inherit<Widget>()
        .Add("dropdown", &Self::dropdown)
        .Add("list", &Self::listWidgetModel)
        .Add("search", &Self::searchPopupView)
        .Add("clearSearch", &Self::clearSearchButton)
        // The key of a callback of the populator, such as "on_filter_update".
        .Add("onUpdateFilter", &Self::onUpdateFilterMethodKey);
}

void EquipmentListingWidget::Setup(const ListRef&) {
    ObserveKey<&EquipmentListingWidget::OnOptionsChanged>("dropdown_options");
    ObserveKey<&EquipmentListingWidget::OnCellsChanged>("option_data_dict");
}

void EquipmentListingWidget::OnStart() {
    dropdown->onValueChanged.Add({this, [this](int) { UpdateFilter(); }});
    UpdateFilter();
}

void EquipmentListingWidget::OnOptionsChanged(const Value& options) {
    const std::string selectedSlotId = dropdownOptions.empty() ? "" : dropdownOptions.at(dropdown->GetValue());
    dropdownOptions = options.AsOrDefault<std::vector<std::string>>();
    const std::string mainGroup = TextOf(FurnitureWidgetDataFactory::MAIN_GROUP_ID_KEY);
    // Clears the search text when the widget shows another group of furniture, such as the furniture for another room.
    const std::string previousMainGroup = std::exchange(shownMainGroup, mainGroup);
    if (previousMainGroup != mainGroup)
        searchText.clear();
    std::vector<std::string> slotNames;
    for (const std::string& slotId : dropdownOptions)
        slotNames.push_back(EquipmentListingConfig::Instance().GetSlotDisplayName(mainGroup, slotId));
    dropdown->SetOptions(slotNames);
    // Selects the same slot as before, if it is still among the options. Its index may have changed because furniture
    // was added or removed.
    const auto found = std::ranges::find(dropdownOptions, selectedSlotId);
    const bool isStillAnOption = found != dropdownOptions.end();
    dropdown->SetValueWithoutNotify(isStillAnOption ? static_cast<int>(found - dropdownOptions.begin()) : 0);
}

void EquipmentListingWidget::OnCellsChanged(const Value& newCells) {
    cellsByOption = newCells.AsOrDefault<DictionaryRef>();
    UpdateFilter();
}

void EquipmentListingWidget::UpdateFilter() {
    // There are no options until the widget has received its data.
    if (dropdownOptions.empty())
        return;
    // Tells the populator, if it has the callback that the view has named for this.
    if (!IsBlank(onUpdateFilterMethodKey))
        CallMethod(onUpdateFilterMethodKey, /*argsKey=*/{}, /*extraArguments=*/{}, /*ignoreMissing=*/true);
    clearSearchButton->SetActive(!IsBlank(searchText));
    listWidgetModel->SetItem(LIST_KEY, FilteredCells(searchText));
}

void EquipmentListingWidget::UpdateSorterFilter(const std::string& text, bool updateNow) {
    searchText = text;
    if (updateNow)
        UpdateFilter();
}

ListRef EquipmentListingWidget::FilteredCells(const std::string& text) const {
    const std::string nameKey = TextOf("filter_key");
    const std::string lowercaseText = ToLower(text);
    const std::string& selectedOption = dropdownOptions.at(dropdown->GetValue());
    const ListRef matches;
    for (const Value& cell : cellsByOption.Get(selectedOption).AsOrDefault<ListRef>()) {
        const Value& name = cell.Get(nameKey);
        const bool doesNameMatch = !name.IsNull() && Contains(ToLower(name.ToString()), lowercaseText);
        if (IsBlank(text) || doesNameMatch)
            matches.Add(cell);
    }
    return matches;
}

void EquipmentListingWidget::OpenSearchItem() {
    ViewManager::Instance().PresentView(
        searchPopupView,
        SearchItemPopupPopulator::BuildArgs(TextOf("search_popup_title"), TextOf("search_popup_description"),
                                            {this, &EquipmentListingWidget::OnSearchConfirmed}));
}

bool EquipmentListingWidget::OnSearchConfirmed(const std::string& text) {
    if (!IsBlank(text) && FilteredCells(text).IsEmpty()) {
        AlertPopupController::Instance().Show(TextOf("search_popup_title"), TextOf("search_popup_no_results"),
                                              LocalizedString("Continue"));
        // Keeps the search popup open, so that the player can change the text.
        return false;
    }
    UpdateSorterFilter(text, /*updateNow=*/true);
    return true;
}

std::string EquipmentListingWidget::TextOf(std::string_view key) const {
    return GetModel()->Data().Get(key).ToString();
}

const Registration equipmentListingWidget([](TypeRegistry& types) {
    types.Add<EquipmentListingWidget>()
        .Method("UpdateFilter", &EquipmentListingWidget::UpdateFilter)
        .Method("OpenSearchItem", &EquipmentListingWidget::OpenSearchItem)
        .Method("ClearSearch", &EquipmentListingWidget::ClearSearch);
});

} // namespace Pellory
