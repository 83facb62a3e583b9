/*
 * Offers the unlocked rally durations as a list with one selected entry and hands the chosen
 * duration to a callback. `RuntimeSetup` reads the target site and the callback, and
 * `StartRuntimePopulating` builds the list from them. `rallyDurations` and the shown entries keep
 * the same order, so `selectedIndex` finds the duration in both.
 */
#include "game/realm/ui/rally/rally_duration_setup_view_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/records/game_config.h"
#include "game/core/stores/config_store.h"
#include "game/realm/records/site.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Maps each duration, in seconds, to the lowest value of the attribute group `RALLY_DURATION_LEVEL` that unlocks it.
const Dictionary<uint64_t, int>& DurationLevels(Scope scope) {
    const GameConfig& config = ConfigStore::Config();
    switch (scope) {
    case Scope::RAID: return config.raidRallyDurationLevels;
    case Scope::RULE_THE_REALM: return config.wonderRallyDurationLevels;
    case Scope::COMPETITION: return config.competitionRallyDurationLevels;
    default: return config.rallyDurationLevels;
    }
}

} // namespace

// The order of the arguments must match the one in which `RuntimeSetup` reads them.
ListRef RallyDurationSetupViewPopulator::BuildArgs(const Ref<Site>& targetSite, const OnChoose& onChoose) {
    return {targetSite, onChoose};
}

void RallyDurationSetupViewPopulator::AddCallbacks() {
    AddCallback("on_select", &RallyDurationSetupViewPopulator::OnSelect);
    AddCallback("on_choose", &RallyDurationSetupViewPopulator::OnChooseClicked);
}

void RallyDurationSetupViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rallyTargetSite, onChooseAction);
}

void RallyDurationSetupViewPopulator::StartRuntimePopulating() {
    const ListRef entries;
    rallyDurations = GetRallyDurations();
    // The list is rebuilt here, so the selection goes back to the first entry, the shortest
    // duration.
    selectedIndex = 0;
    for (const uint64_t duration : rallyDurations) {
        const int index = entries.Count();
        const ListRef selectArguments{index};
        // The view ignores the value under "on_select". A tap on the entry runs the callback of this name, `OnSelect`,
        // with `selectArguments`.
        entries.Add(DictionaryRef{{"is_selected", index == selectedIndex},
                                  {"rally_duration_text", LocalizationUtility::FormatFullTimeSpan(duration)},
                                  {"rally_duration_widget_data_index", selectArguments},
                                  {"on_select", false}});
    }
    widgetData["duration_list"] = entries;
    widgetData["is_empty"] = entries.IsEmpty();
}

std::vector<uint64_t> RallyDurationSetupViewPopulator::GetRallyDurations() const {
    const auto unlockedLevel = static_cast<int>(AttributeService::Query(PelloryAttributeGroups::RALLY_DURATION_LEVEL));
    std::vector<uint64_t> durations;
    // `DurationLevels` has other durations for events. But `SiteScope` says that a site belongs to no event, so the
    // normal durations always apply.
    const Scope scope = rallyTargetSite ? rallyTargetSite->SiteScope() : Scope();
    // The required level itself is enough. With the levels {3600: 5, 900: 2, 300: 1} and an
    // unlocked level of 2, 900 and 300 pass and 3600 is left out.
    for (const auto& [duration, requiredLevel] : DurationLevels(scope)) {
        if (requiredLevel <= unlockedLevel)
            durations.push_back(duration);
    }
    std::ranges::sort(durations);
    return durations;
}

void RallyDurationSetupViewPopulator::OnSelect(int index) {
    const ListRef entries = widgetData.At("duration_list").As<ListRef>();
    // Past this check the list has at least one entry and both indexes are inside it. In an empty
    // list, index 0 equals `selectedIndex`, and a higher one fails the count.
    if (index == selectedIndex || index < 0 || index >= entries.Count())
        return;
    entries[selectedIndex].AsDictionary()["is_selected"] = false;
    entries[index].AsDictionary()["is_selected"] = true;
    selectedIndex = index;
    // Only flags inside the nested entries have changed, and no key of `widgetData` was assigned,
    // so the change is reported here.
    SetDirty();
}

void RallyDurationSetupViewPopulator::OnChooseClicked() {
    // If no duration is unlocked, `selectedIndex` is 0 and the size is 0, so the view closes
    // without a call to `onChooseAction`.
    if (selectedIndex < std::ssize(rallyDurations))
        onChooseAction.InvokeIfSet(rallyDurations[selectedIndex]);
    DismissView();
}

const Registration rallyDurationSetupViewPopulator([](TypeRegistry& types) {
    types.Add<RallyDurationSetupViewPopulator>();
});

} // namespace Pellory
