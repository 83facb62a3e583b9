/*
 * Shows the player's requirements that can expire, in a HUD element and in a detail list. Both
 * populators refresh at the start, when the player's requirements change and when the game
 * resumes. They share the helpers that filter the store's records and build timer data: the HUD
 * picks the record with the earliest expiry date, while the list gives each record with a known
 * level its own cell. Each refresh reads the store again, and no selection is kept in between.
 */
#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/user_requirement_extension.h"
#include "ui/widgets/on_enable_widget_populator.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The HUD element "Research/TimedRequirementHud". It shows the timed perk that expires first, and is hidden if there
/// is none.
class ActiveTimedRequirementHudPopulator : public OnEnableWidgetPopulator {
protected:
    // Hides the element from the beginning, so it doesn't appear before the first refresh has
    // found something to show.
    void RuntimeInitialize() override { ShowHud(false); }
    void StartRuntimePopulating() override;

private:
    void Refresh();
    void ShowHud(bool isShown);
};

/// Lists all active timed perks with their bonuses.
class ActiveTimedRequirementDetailViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* CELL_LIST_KEY = "active_timed_requirement_cell_list";
    static constexpr const char* CELL_IDENTIFIER = "active_timed_requirement_row";

protected:
    void StartRuntimePopulating() override;

private:
    void Refresh();
};

/// Calls `callback` when the game resumes, because some of the player's perks may have expired while it was in the
/// background.
Callback<> ObserveResuming(const ObserverCallback<>& callback) {
    // Returns the observed object together with the function that ends the observation. That
    // function holds its own copy of `callback`, so it can pass Remove the same callback that Add
    // received.
    BaseApplication& application = BaseApplication::Instance();
    application.OnApplicationResumed.Add(callback);
    return {&application, [&application, callback] { application.OnApplicationResumed.Remove(callback); }};
}

// Filters a local vector, so erasing entries doesn't remove anything from the store. CanExpire is
// the only condition, and the expiry date isn't compared with the clock here.
std::vector<Ref<UserRequirement>> FindActiveTimedRequirements() {
    std::vector<Ref<UserRequirement>> timedRequirements = RequirementStore::Instance().userRequirements.Values();
    std::erase_if(timedRequirements, [](const Ref<UserRequirement>& timedRequirement) {
        return !UserRequirementExtension::CanExpire(*timedRequirement);
    });
    return timedRequirements;
}

// The check for an empty vector is required because std::ranges::min needs at least one element.
// Of perks that expire at 12:00, 9:00 and 15:00 it returns the second, and if dates are equal, the
// first in the vector.
Ref<UserRequirement> ChooseActiveTimedRequirement() {
    const std::vector<Ref<UserRequirement>> timedRequirements = FindActiveTimedRequirements();
    return timedRequirements.empty() ? nullptr : std::ranges::min(timedRequirements, {}, &UserRequirement::expiryDate);
}

// Accepts null and then builds the timer data from a null tracker, so the HUD can call this
// without a perk.
DictionaryRef TimerOf(const Ref<UserRequirement>& timedRequirement) {
    const TimerTrackingController& timers = TimerTrackingController::Instance();
    return TimerWidgetPopulator::PopulateWidgetData(
        timedRequirement ? timers.GetTracker(TimerType::REQUIREMENT_EXPIRY, timedRequirement->requirementId) : nullptr);
}

// Marks every cell as not the last, because that is known only after the loop in Refresh.
DictionaryRef BuildCellData(const Requirement& requirement, const RequirementLevel& level,
                            const Ref<UserRequirement>& timedRequirement) {
    return {{"name_text", requirement.name},
            {"timer", TimerOf(timedRequirement)},
            {"attribute_list", AttributeWidgetDataFactory::PopulateAttributeList(level.attributes)},
            {"is_last_cell", false}};
}

} // namespace

void ActiveTimedRequirementHudPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&ActiveTimedRequirementHudPopulator::Refresh, RequirementStore::Instance().userRequirements,
                       ObserveResuming);
}

void ActiveTimedRequirementHudPopulator::Refresh() {
    const Ref<UserRequirement> timedRequirement = ChooseActiveTimedRequirement();
    // The icon comes from the requirement's own widget data in the tables.
    widgetData["main_icon_address"] = nullptr;
    // The icon is reset before this copy, so a perk whose tables have no icon doesn't inherit the
    // one shown before. Without a perk, nothing is copied and the icon stays null.
    if (const Ref<Requirement> requirement =
            timedRequirement ? UserRequirementExtension::GetRequirement(*timedRequirement) : nullptr)
        requirement->widgetData.CopyTo(widgetData);
    // Written after the copy, so the tables can't replace the timer or the visibility.
    widgetData["timer"] = TimerOf(timedRequirement);
    ShowHud(timedRequirement != nullptr);
}

// Its SetDirty also announces the icon and timer that Refresh has written, so Refresh has to call
// this last.
void ActiveTimedRequirementHudPopulator::ShowHud(bool isShown) {
    widgetData["show_active_timed_requirement_hud"] = isShown;
    SetDirty();
}

void ActiveTimedRequirementDetailViewPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&ActiveTimedRequirementDetailViewPopulator::Refresh,
                       RequirementStore::Instance().userRequirements, ObserveResuming);
}

// Builds a new list each time. Records without a current level are skipped, so `lastCell` is the
// last cell added, not the last record found: if the third of three perks has no level, the second
// one is marked.
void ActiveTimedRequirementDetailViewPopulator::Refresh() {
    const CellList cells;
    std::optional<DictionaryRef> lastCell;
    for (const Ref<UserRequirement>& timedRequirement : FindActiveTimedRequirements()) {
        if (const Ref<RequirementLevel> level = UserRequirementExtension::GetCurrentRequirementLevel(*timedRequirement))
            lastCell =
                cells.Add(CELL_IDENTIFIER, BuildCellData(*UserRequirementExtension::GetRequirement(*timedRequirement),
                                                         *level, timedRequirement));
    }
    // Empty if no cell was added. Otherwise the change reaches the cell that is already in the
    // list.
    if (lastCell)
        (*lastCell)["is_last_cell"] = true;
    widgetData[CELL_LIST_KEY] = cells;
}

// Both classes are in an unnamed namespace, so this registration is what makes them available to
// the rest of the game.
const Registration timedRequirementPopulators([](TypeRegistry& types) {
    types.Add<ActiveTimedRequirementHudPopulator>().Add<ActiveTimedRequirementDetailViewPopulator>();
});

} // namespace Pellory
