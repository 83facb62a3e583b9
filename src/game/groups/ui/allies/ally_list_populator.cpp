#include "game/groups/ui/allies/ally_list_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/ui/allies/ally_detail_populator.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/groups/ui/allies/ally_widget_data_factory.h"
#include "game/groups/ui/allies/ui_ally_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void AllyListPopulator::Describe(Fields<AllyListPopulator>& fields) {
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("allyView", &AllyListPopulator::allyView)
        .Add("allyDisplaySetting", &AllyListPopulator::allyDisplaySetting);
}

void AllyListPopulator::RegisterCallbacks() {
    if (useDesignerData)
        return;
    AddCallback("on_view", [this](const Ref<Ally>& ally) {
        ViewManager::Instance().PresentView(allyView, AllyDetailPopulator::BuildArgs(ally));
    });
    AddCallback("on_hire", [this](const Ref<Ally>& ally) { UIAllyService::BuyAlly(ally, allyDisplaySetting); });
    AddCallback("on_drop", [this](const Ref<Ally>& ally) { UIAllyService::DropAlly(ally, allyDisplaySetting); });
}

// `initiallyHiredByMe` is true for the list of the allies whom the player has hired. The cells contain this value, but
// no view uses it now.
ListRef AllyListPopulator::UpdateAlliesAndBuildCells(std::vector<Ref<Ally>>& allies, bool initiallyHiredByMe) {
    const ListRef cells;
    for (Ref<Ally>& ally : allies) {
        if (!ally)
            continue;
        // Also keeps the latest record in the caller's list, because `AllyStore` may have deleted it by the next call.
        ally = AllyExtension::GetUpdatedAlly(ally);
        const DictionaryRef cell;
        AllyWidgetDataFactory::PopulateAllyData(cell, ally, initiallyHiredByMe);
        cells.Add(cell);
    }
    return cells;
}

void AllyListPopulator::WriteAllyCount(const DictionaryRef& data) const {
    data["ally_count_text"] = LocalizationUtility::FormatDecimal(AllyService::GetAllyCount());
    data["max_ally_count_text"] = LocalizationUtility::FormatDecimal(AllyService::GetAllySlots());
}

} // namespace Pellory
