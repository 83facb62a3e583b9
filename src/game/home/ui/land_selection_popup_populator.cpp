/*
 * Lists the player's bedrooms as cells and hands the chosen land to the callback from the popup's
 * arguments. `RuntimeSetup` must read these arguments before `Populate` runs, as the texts and the
 * hero come from them. A change to the observed data rebuilds the cells and `landIds` together, so
 * a tapped cell's index leads to its land.
 */
#include "game/home/ui/land_selection_popup_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/cell_list.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/ui/land_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"

namespace Pellory {
namespace {

// Starts with the texts of an empty room, and replaces the name and picture only if a hero lives
// there and the hero's tier is found.
DictionaryRef RoomCell(const UserLandState& land, const std::string& buttonText) {
    const Ref<UserHero> hero = LandWidgetDataFactory::GetResident(land);
    const DictionaryRef cell{{"roomy_assigned", hero != nullptr},
                             {"room_name", LocalizedString("Empty Room")},
                             {"roomy_img", nullptr},
                             {"button_text", buttonText}};
    LandWidgetDataFactory::PopulateLandData(cell, land);
    if (const Ref<HeroTier> tier = hero ? UserHeroExtension::GetHeroTier(*hero) : nullptr) {
        const std::string& heroName = tier->name;
        cell["room_name"] = Format(LocalizedString("{0}'s Room"), heroName);
        cell["roomy_img"] = tier->displayedAsset;
    }
    return cell;
}

} // namespace

void LandSelectionPopupPopulator::RuntimeInitialize() {
    AddCallback("on_land_selected", &LandSelectionPopupPopulator::OnLandSelect);
}

void LandSelectionPopupPopulator::RuntimeSetup(const ListRef& args) {
    // The order must match the list that `BuildArgs` returns.
    ReadArguments(args, title, itemButtonText, selectUserLandAction, heroType);
}

void LandSelectionPopupPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&LandSelectionPopupPopulator::Populate, CityStore::Instance().userLands,
                       HeroStore::Instance().userHeroes, PlayerBalances);
}

void LandSelectionPopupPopulator::Populate() {
    const CellList cells;
    // Without this, a second run would append to the old ids, and the indexes of the new cells
    // would point to outdated entries.
    landIds.clear();
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    // Stays empty if the hero isn't found or has no post. No room then counts as the current one,
    // so each listed room can be chosen.
    currentLandId = hero ? hero->postId : std::nullopt;
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        const bool isBedroom = UserLandStateExtension::IsPost(*land);
        if (!isBedroom)
            continue;
        // Added only after the check for bedrooms, so that positions match the cells. If land 4
        // has no bedroom but 7 and 9 do, `landIds` is {7, 9} and cell 1 means land 9.
        landIds.push_back(land->landId);
        const DictionaryRef cell = cells.Add(RoomCell(*land, itemButtonText));
        cell["is_current"] = land->landId == currentLandId;
    }
    widgetData["title"] = title;
    widgetData["lands"] = cells;
}

void LandSelectionPopupPopulator::OnLandSelect(const ListRef& args) {
    if (args.IsEmpty())
        throw ArgumentError("LandSelectionPopupPopulator.OnLandSelect - Must have at least one arg indicating the grid "
                            "index of the room to select.");
    // The grid appends the index of the cell to the arguments.
    const int cellIndex = args[args.Count() - 1].As<int>();
    // An index outside the list or the hero's current room skips the callback, and the tap merely
    // closes the popup.
    if (cellIndex >= 0 && cellIndex < std::ssize(landIds) && landIds[cellIndex] != currentLandId)
        selectUserLandAction.InvokeIfSet(CityStore::Instance().userLands.At(landIds[cellIndex]));
    DismissView();
}

const Registration landSelectionPopupPopulator([](TypeRegistry& types) { types.Add<LandSelectionPopupPopulator>(); });

} // namespace Pellory
