/*
 * Runs the choice of a hero in two steps, a tap on a card and a confirmation in a bubble.
 * `SelectHero` presents the bubble as a child view and remembers its hash and the scroll position.
 * `ConfirmUserHero` comes back from the bubble, reports the hero to the caller and closes the
 * dialog. `OnChildClearingInteraction` is the common way to close the bubble, used on a new tap,
 * on confirmation, on scrolling and when populating stops.
 */
#include "game/heroes/ui/hero_selection_dialog_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/data/type_registry.h"
#include "foundation/ui/rect_transform_extension.h"
#include "game/heroes/model/hero_roster.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/ui/hero_tap_preview_child_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

#include <utility>

namespace Pellory {

void HeroSelectionDialogPopulator::RuntimeInitialize() {
    RazezeInventoryDialogPopulator::RuntimeInitialize();
    gridWidget->Scroller().onScrolled.Add({this, &HeroSelectionDialogPopulator::OnScrollChanged});
}

void HeroSelectionDialogPopulator::RuntimeSetup(const ListRef& args) {
    // The order must match the list that `BuildArgs` returns.
    ReadArguments(args, selectUserHeroAction, disabledPredicate, badgePredicate);
}

void HeroSelectionDialogPopulator::PopulateData(const HeroRoster& roster) {
    PopulateSection(unlockableTitle, roster.unlockable);
    PopulateSection(unlockedTitle, roster.withoutRoom);
    PopulateSection(postedTitle, roster.withRoom);
    // Heroes with a room don't count. With three of them and nobody in the other two groups, this
    // is true although the posted section has entries.
    widgetData["is_empty"] = roster.withoutRoom.empty() && roster.unlockable.empty();
}

void HeroSelectionDialogPopulator::SelectHero(int index, int heroType) {
    // Closes the child view of the hero who was selected before.
    OnChildClearingInteraction();
    // For a hero type that isn't in the store, the tap does no more than close the earlier bubble.
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!hero)
        return;
    // The new child view closes when the player scrolls away from here.
    scrollPositionAtTimeOfChildView = gridWidget->Scroller().ScrollPosition();
    const Vector2 position = RectTransformExtension::GetCenterPositionRelativeTo(
        *gridWidget->GetCellViewAtDataIndex(index)->GetComponent<RectTransform>(),
        GetViewController()->TransitionTransform());
    // `disabledPredicate` is evaluated once at the tap, and the bubble keeps that result while it
    // is open.
    currentDisplayingChildView = ViewManager::Instance().PresentChildView(
        childView, *GetViewController(), position,
        HeroTapPreviewChildPopulator::BuildArgs(index, hero, childViewSelectText,
                                                {this, &HeroSelectionDialogPopulator::ConfirmUserHero},
                                                disabledPredicate(hero), badgePredicate));
}

void HeroSelectionDialogPopulator::ConfirmUserHero(int, const Ref<UserHero>& hero) {
    OnChildClearingInteraction();
    // Runs after the bubble is closed and before the dialog is dismissed. The caller may leave the
    // action unset.
    selectUserHeroAction.InvokeIfSet(hero);
    DismissView();
}

void HeroSelectionDialogPopulator::OnScrollChanged(Vector2, float position) {
    // With a limit of 5 and a bubble opened at position 100, the bubble stays at 105 and closes at
    // 106 or at 94.
    if (std::abs(position - scrollPositionAtTimeOfChildView) > hideChildViewOnScrollDelta)
        OnChildClearingInteraction();
}

void HeroSelectionDialogPopulator::OnChildClearingInteraction() {
    // Forgets the hash before dismissing the view, so that a repeated call, even one made during
    // the dismissal, finds nothing to close.
    const std::optional<ViewHash> openChildView = std::exchange(currentDisplayingChildView, std::nullopt);
    if (openChildView)
        ViewManager::Instance().DismissView(*openChildView);
}

void HeroSelectionDialogPopulator::Describe(Fields<HeroSelectionDialogPopulator>& fields) {
    using Self = HeroSelectionDialogPopulator;
    // The grid is registered as "grid", not under its member name.
    fields.Inherit<RazezeInventoryDialogPopulator>()
        .Add("childView", &Self::childView)
        .Add("childViewSelectText", &Self::childViewSelectText)
        .Add("grid", &Self::gridWidget)
        .Add("hideChildViewOnScrollDelta", &Self::hideChildViewOnScrollDelta);
}

const Registration heroSelectionDialogPopulator([](TypeRegistry& types) { types.Add<HeroSelectionDialogPopulator>(); });

} // namespace Pellory
