/*
 * Shows a row of hero cards and reports taps through two callbacks that whoever opened the view
 * passed in its arguments. The row slides in during initialization, and `Refill` then builds the
 * cards anew now and on each change of the player's heroes or balances. Every card carries its
 * hero type, which a tap hands on to the callbacks without closing the row. Closing runs the same
 * slide in reverse and dismisses the view when the tween completes.
 */
#include "game/heroes/ui/razeze_inventory_scrollbar_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "game/common/ui/cell_list.h"
#include "game/heroes/model/hero_roster.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/ui/razeze_inventory_dialog_populator.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"

namespace Pellory {

void RazezeInventoryScrollbarPopulator::RuntimeInitialize() {
    AddCallback("on_hero_item_selected", &RazezeInventoryScrollbarPopulator::OnHeroItemSelected);
    // `DismissView` is the tween's completion callback. Calling it directly here would remove the
    // view before the row has slid out.
    AddCallback("on_close",
                [this] { SlideTo(scrollBarStartPosition, {this, &RazezeInventoryScrollbarPopulator::DismissView}); });
    // This view has no control that reads this key at present.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    // The "scroll bar" is the row of hero cards, which slides in.
    scrollBarRectTransform->SetAnchoredPosition(scrollBarStartPosition);
    // The row has just been put at its start position, so the tween covers the full distance
    // wherever the row was before.
    SlideTo(scrollBarFinalPosition);
}

void RazezeInventoryScrollbarPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&RazezeInventoryScrollbarPopulator::Refill, HeroStore::Instance().userHeroes, PlayerBalances);
}

void RazezeInventoryScrollbarPopulator::Refill() {
    const CellList cells;
    for (const int heroType : HeroRoster::Current().All()) {
        const DictionaryRef cell = RazezeInventoryDialogPopulator::AddHeroCell(cells, heroType);
        // `OnHeroItemSelected` expects a hero type, not the index of a cell, so the card has to
        // carry the type itself.
        cell["hero_params"] = ListRef{heroType};
    }
    widgetData["razezes"] = cells;
}

void RazezeInventoryScrollbarPopulator::OnHeroItemSelected(int heroType) {
    // The type goes out before the jump, because `onJumpToRazeze` takes no argument and can't say
    // which hero is meant.
    onUpdateHeroType.InvokeIfSet(heroType);
    onJumpToRazeze.InvokeIfSet();
}

void RazezeInventoryScrollbarPopulator::SlideTo(Vector2 position, const Callback<>& onComplete) {
    Tweens::MoveAnchored(*scrollBarRectTransform, position, scrollBarMoveDuration).OnComplete(onComplete);
}

void RazezeInventoryScrollbarPopulator::Describe(Fields<RazezeInventoryScrollbarPopulator>& fields) {
    using Self = RazezeInventoryScrollbarPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("bar", &Self::scrollBarRectTransform)
        .Add("startPosition", &Self::scrollBarStartPosition)
        .Add("finalPosition", &Self::scrollBarFinalPosition)
        .Add("moveDuration", &Self::scrollBarMoveDuration);
}

const Registration razezeInventoryScrollbarPopulator([](TypeRegistry& types) {
    types.Add<RazezeInventoryScrollbarPopulator>();
});

} // namespace Pellory
