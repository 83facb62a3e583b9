/*
 * Runs a menu for one hero, from which the player can evict the hero or swap rooms. The class
 * changes no room itself: it hands the callbacks from its arguments to a confirmation popup or a
 * room selection. Both actions are refused while the hero is away, and the widget data carries the
 * same condition.
 */
#include "game/heroes/ui/hero_floor_action_menu_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/ui/land_selection_popup_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void HeroFloorActionMenuChildPopulator::RuntimeInitialize() {
    AddCallback("on_evict", &HeroFloorActionMenuChildPopulator::OnEvict);
    AddCallback("on_swap_room", &HeroFloorActionMenuChildPopulator::SwapRoom);
}

void HeroFloorActionMenuChildPopulator::RuntimeSetup(const ListRef& args) {
    // Whoever opens this view must pass the hero type and the three callbacks in exactly this
    // order.
    ReadArguments(args, heroType, onEvict, onSwapRoom, onCancel);
}

void HeroFloorActionMenuChildPopulator::StartRuntimePopulating() {
    // Fills the data at once, then again whenever the entry of this hero type changes.
    CallNowAndOnChange(&HeroFloorActionMenuChildPopulator::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType));
}

void HeroFloorActionMenuChildPopulator::Refill() {
    widgetData["is_razeze_away"] = IsAway();
}

bool HeroFloorActionMenuChildPopulator::IsAway() const {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    // A hero type without an entry counts as not away.
    return hero && UserHeroExtension::IsAway(*hero);
}

void HeroFloorActionMenuChildPopulator::OnEvict() {
    // Asks the store again at the moment of the tap and doesn't rely on the widget data.
    if (IsAway())
        return ShowErrorMessageToPlayer(evictMarchingHeroError);
    // `onEvict` is only handed over here, so opening the popup doesn't yet evict the hero.
    ConfirmationPopupController::Instance().Show(evictConfirmationTitle, evictConfirmationMessage, onEvict,
                                                 LocalizedString("OK"), LocalizedString("Cancel"),
                                                 {.isDestructive = true});
}

void HeroFloorActionMenuChildPopulator::SwapRoom() {
    if (IsAway())
        return ShowErrorMessageToPlayer(swapMarchingHeroError);
    ViewManager::Instance().PresentView(
        selectRoomViewPair,
        LandSelectionPopupPopulator::BuildArgs(selectRoomTitle, selectRoomButtonText, onSwapRoom, heroType));
}

void HeroFloorActionMenuChildPopulator::DismissView() {
    // Runs for each dismissal through this method, before the view itself is dismissed. The
    // callback may be unset.
    onCancel.InvokeIfSet();
    ViewWidgetPopulator::DismissView();
}

void HeroFloorActionMenuChildPopulator::Describe(Fields<HeroFloorActionMenuChildPopulator>& fields) {
    using Self = HeroFloorActionMenuChildPopulator;
    // The keys are independent of the member names: "swapAwayError" fills `swapMarchingHeroError`,
    // for example. Renaming a member therefore leaves its key as it is.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("selectRoom", &Self::selectRoomViewPair)
        .Add("selectRoomTitle", &Self::selectRoomTitle)
        .Add("selectRoomButton", &Self::selectRoomButtonText)
        .Add("evictTitle", &Self::evictConfirmationTitle)
        .Add("evictMessage", &Self::evictConfirmationMessage)
        .Add("swapAwayError", &Self::swapMarchingHeroError)
        .Add("evictAwayError", &Self::evictMarchingHeroError);
}

const Registration heroFloorActionMenuChildPopulator([](TypeRegistry& types) {
    types.Add<HeroFloorActionMenuChildPopulator>();
});

} // namespace Pellory
