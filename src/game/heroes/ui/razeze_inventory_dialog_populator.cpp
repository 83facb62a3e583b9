/*
 * Lists the heroes in sections and handles taps on them. `Refill` rebuilds the cells from the
 * current roster whenever the player's heroes or balances change, and records in `heroTypeOfCell`
 * what each cell stands for. A tap arrives as a cell index and is translated back through that
 * list. It then either hires the hero or opens the hero's page.
 */
#include "game/heroes/ui/razeze_inventory_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_roster.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void RazezeInventoryDialogPopulator::RuntimeInitialize() {
    AddCallback("on_hero_item_selected", &RazezeInventoryDialogPopulator::RuntimeOnHeroItemSelect);
    AddCallback("on_show_info", [this] { ViewManager::Instance().PresentView(infoView); });
}

void RazezeInventoryDialogPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&RazezeInventoryDialogPopulator::Refill, HeroStore::Instance().userHeroes, PlayerBalances);
}

// `cells` and `heroTypeOfCell` must be reset together, because a cell and its entry share an
// index.
void RazezeInventoryDialogPopulator::Refill() {
    cells = CellList();
    heroTypeOfCell.clear();
    PopulateData(HeroRoster::Current());
    widgetData["razezes"] = cells;
}

// The order of the calls is the order of the sections on screen.
void RazezeInventoryDialogPopulator::PopulateData(const HeroRoster& roster) {
    PopulateSection(unlockableTitle, roster.unlockable);
    PopulateSection(postedTitle, roster.withRoom);
    PopulateSection(unlockedTitle, roster.withoutRoom);
    PopulateSection(lockedTitle, roster.locked);
}

void RazezeInventoryDialogPopulator::PopulateSection(const LocalizedString& title, const std::vector<int>& section) {
    const std::string heading = title;
    // An empty section gets no heading, and a section without a title shows its heroes directly. A
    // titled section with the types 7 and 9 at the top gives the entries `HEADING`, 7, 9, so a tap
    // on index 2 means type 9.
    if (!section.empty() && !heading.empty()) {
        cells.Add("text_header", {{"text", heading}});
        heroTypeOfCell.push_back(HEADING);
    }
    for (const int heroType : section) {
        AddHeroCell(cells, heroType);
        heroTypeOfCell.push_back(heroType);
    }
}

DictionaryRef RazezeInventoryDialogPopulator::AddHeroCell(const CellList& cells, int heroType) {
    // Being hired decides both the template of the cell and the method that fills it; the two have
    // to match.
    const Ref<UserHero> hiredHero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    const DictionaryRef cell = cells.Add(hiredHero ? "roomy" : "locked_roomy");
    if (hiredHero)
        HeroWidgetDataFactory::PopulateHeroCardData(cell, *hiredHero);
    else
        HeroWidgetDataFactory::PopulateLockedHeroCardData(cell, heroType);
    cell["current"] = false;
    cell["disabled"] = false;
    cell["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(heroType)}};
    return cell;
}

void RazezeInventoryDialogPopulator::RuntimeOnHeroItemSelect(int index) {
    // Ignores headings, and indexes that don't fit the current list, for example after a refill
    // has shortened it.
    if (index < 0 || index >= std::ssize(heroTypeOfCell) || heroTypeOfCell[index] == HEADING)
        return;
    const int heroType = heroTypeOfCell[index];
    // A tap hires only if that is possible now; otherwise it leads to the hero's page, hired or
    // not.
    if (!HeroService::CanHireHeroType(heroType))
        return SelectHero(index, heroType);
    // Captures the hero type by value and not the dialog, so the introduction doesn't depend on
    // the dialog still being open when the reply arrives.
    const auto introduceHero = [heroType](const Value&) {
        AudioController::Play("stinger.razeze.choose");
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewHeroUnlockPopup, {heroType});
    };
    // After a success, the dialog is refilled anyway, because the player's heroes have changed.
    const auto refillDialog = [this](const Value&, const std::string&) {
        // A failure need not change anything that the dialog observes, so the refill is requested
        // explicitly here.
        Refill();
        SetDirty();
    };
    HeroAPI::HireHero(heroType, introduceHero, GetPlayerFacingFailureCallback({this, refillDialog}), /*retry=*/true);
}

// The index isn't needed, since the hero type alone identifies the page. The dialog is dismissed
// as the page opens.
void RazezeInventoryDialogPopulator::SelectHero(int, int heroType) {
    ViewPresentorUtility::DismissAndPresent(razezeDetailView, {heroType});
}

void RazezeInventoryDialogPopulator::Describe(Fields<RazezeInventoryDialogPopulator>& fields) {
    using Self = RazezeInventoryDialogPopulator;
    // The cells and `heroTypeOfCell` are left out, because `Refill` rebuilds them.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("unlockableTitle", &Self::unlockableTitle)
        .Add("postedTitle", &Self::postedTitle)
        .Add("unlockedTitle", &Self::unlockedTitle)
        .Add("lockedTitle", &Self::lockedTitle)
        .Add("infoView", &Self::infoView)
        .Add("detailView", &Self::razezeDetailView);
}

const Registration razezeInventoryDialogPopulator([](TypeRegistry& types) {
    types.Add<RazezeInventoryDialogPopulator>();
});

} // namespace Pellory
