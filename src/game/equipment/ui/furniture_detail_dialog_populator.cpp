/*
 * Fills the detail view of one piece of furniture, with a tab for its level, one for its tier and,
 * once unlocked, one for recycling. The view's arguments name a slot and a piece.
 * `StartRuntimePopulating` shows the slot's hero or room, then observes the piece, the unlocking
 * of recycling and the player's balances. A change to the piece or the unlocking rebuilds the tabs
 * through `PopulatePiece`, while a change to the balances only renews the costs through
 * `RefreshCosts`. The buttons pass the work on to `furnitureActions`, `targetSlot` or the
 * equipment service, and don't alter the shown data themselves.
 */
#include "game/equipment/ui/furniture_detail_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/audio/audio_controller.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_care.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/records/building.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/widget_utils.h"

namespace Pellory {
namespace {

using Pieces = UserEquipmentInstanceExtension;
using Track = EquipmentProgressionType;

} // namespace

// Builds the arguments for a view that is opened for a piece alone, without a certain hero or
// room. The order of the list must match what `RuntimeSetup` reads: entity type, entity id, slot
// id, instance id. The unknown entity id makes `PopulateTarget` show no target. The equipment must
// exist, since it is used without a check.
ListRef FurnitureDetailDialogPopulator::BuildArgs(const UserEquipmentInstance& piece) {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(piece.equipmentId);
    EntityType wearerType = equipment->equipability->requiredEntityType.value_or(EntityType::Unknown);
    // `value_or` turns a missing type into `Unknown`, so equipment that names no type and
    // equipment that names `Unknown` both take the type from their equipment type.
    if (wearerType == EntityType::Unknown)
        wearerType = EquipmentService::GetEntityTypeForEquipmentType(equipment->equipmentType);
    return {wearerType, EquipmentService::UNKNOWN_ENTITY_ID, equipment->equipability->requiredSlotId, piece.instanceId};
}

// `care` has to be assigned for this view, because the tabs and several buttons use
// `furnitureActions` without a check.
void FurnitureDetailDialogPopulator::Describe(Fields<FurnitureDetailDialogPopulator>& fields) {
    using Self = FurnitureDetailDialogPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("care", &Self::furnitureActions)
        .Add("info", &Self::infoView)
        .Add("levelUpPage", &Self::levelUpTabPagePrefab)
        .Add("tierUpPage", &Self::tierUpTabPagePrefab)
        .Add("recyclePage", &Self::recycleTabPagePrefab);
}

void FurnitureDetailDialogPopulator::RuntimeInitialize() {
    using Self = FurnitureDetailDialogPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    // These values stand in until `PopulatePiece` has a piece to show. If there is none, it
    // replaces only the name.
    widgetData["page_title"] = LocalizedString("Furniture Detail").ToString();
    widgetData["furniture_image_address"] = Pieces::DEFAULT_EQUIPMENT_ASSET;
    widgetData["furniture_name_text"] = LocalizedString("Loading...").ToString();
    widgetData["furniture_rarity"] = 0;
    widgetData["is_equipped"] = false;
    widgetData["equipped_image_address"] = UserHeroExtension::DEFAULT_ROOMY_THUMBNAIL;
    widgetData["equipped_name_text"] = LocalizedString("Unknown").ToString();
    widgetData["target_image_address"] = "";
    widgetData["target_name_text"] = "";

    AddCallback("info_btn", &Self::OnInfoClicked);
    // Needs no `success` callback: the upgraded piece reaches the view through the observer of the
    // store. The id is read at the click, so it doesn't matter that `RuntimeSetup` sets it
    // separately.
    AddCallback("level_up_btn", [this] { furnitureActions->Upgrade(targetEquipmentInstanceId, Track::A); });
    AddCallback("tier_up_btn", [this] { furnitureActions->Upgrade(targetEquipmentInstanceId, Track::B); });
    AddCallback("equip_btn", &Self::OnEquipClicked);
    AddCallback("unequip_btn", &Self::OnUnequipClicked);
    AddCallback("recycle_btn", &Self::OnRecycleClicked);
}

void FurnitureDetailDialogPopulator::RuntimeSetup(const ListRef& args) {
    // Skips the fourth argument, the instance id, which the next statement reads by its index, 3.
    // The slot id may be missing.
    ReadArguments(args, targetSlot.entityType, targetSlot.entityId, Optional(targetSlot.slotId), std::ignore);
    targetEquipmentInstanceId = WidgetUtils::SafeUnboxLong(args.Get(3));
}

void FurnitureDetailDialogPopulator::StartRuntimePopulating() {
    PopulateTarget();
    // The observer gets the piece before and after the change, which lets the tabs show what an
    // upgrade has altered. The direct calls below have no earlier piece and pass null.
    observations.ObserveKey(EquipmentStore::Instance().userEquipmentInstances, targetEquipmentInstanceId,
                            {this, &FurnitureDetailDialogPopulator::PopulatePiece});
    // The unlock step depends on the entity type, so `targetSlot` must have been read by now.
    const std::string recyclingUnfolding = UIEquipmentService::RecycleFurnitureUnlockStep(targetSlot.entityType);
    observations.Observe(KeyIn(UnfoldingStore::Instance().userUnfoldings, recyclingUnfolding),
                         {this, [this] { PopulatePiece(/*pieceBeforeChange=*/nullptr, FindPiece()); }});
    // Must come before `CallNowAndOnChange`, which runs `RefreshCosts` at once. That function
    // expects the tabs to be in `widgetData` already if the piece exists.
    PopulatePiece(/*pieceBeforeChange=*/nullptr, FindPiece());
    CallNowAndOnChange(&FurnitureDetailDialogPopulator::RefreshCosts, PlayerBalances);
}

Ref<UserEquipmentInstance> FurnitureDetailDialogPopulator::FindPiece() const {
    return EquipmentStore::Instance().userEquipmentInstances.Get(targetEquipmentInstanceId);
}

// Fills in the hero or room for which the player has opened this view. There may be none.
void FurnitureDetailDialogPopulator::PopulateTarget() {
    const auto showTarget = [this](const std::string& image, const std::string& name) {
        widgetData["has_target"] = true;
        widgetData["target_image_address"] = image;
        widgetData["target_name_text"] = name;
    };
    // Starts without a target, and only a hero or room that is actually found changes this. An
    // unknown id, a land the player doesn't have or a hero who isn't hired therefore leaves the
    // target hidden.
    widgetData["has_target"] = false;
    const auto& [entityType, entityId, slotId] = targetSlot;
    if (entityId == EquipmentService::UNKNOWN_ENTITY_ID)
        return;
    if (const auto land = entityType == EntityType::Land ? CityStore::Instance().userLands.Get(entityId) : nullptr) {
        // The building and its stats can each be missing. The room still counts as a target then,
        // with an empty name or image.
        const Ref<Building> building = UserLandStateExtension::GetBuilding(*land);
        const Ref<BuildingStats> stats = UserLandStateExtension::GetBuildingStats(*land);
        showTarget(stats ? stats->assetName : "", building ? building->name : "");
    }
    if (const auto hero = entityType == EntityType::Hero ? HeroStoreUtils::GetHiredHeroes().Get(entityId) : nullptr)
        showTarget(UserHeroExtension::GetAvatarAsset(*hero), UserHeroExtension::GetName(*hero));
}

void FurnitureDetailDialogPopulator::PopulatePiece(const PieceRef& pieceBeforeChange, const PieceRef& piece) {
    // Comes before the early return, so that the view also updates when the piece has gone.
    SetDirty();
    if (!piece) {
        widgetData["furniture_name_text"] = LocalizedString("Unknown").ToString();
        return;
    }
    // `RefreshCosts` finds these two tabs by position, level at 0 and tier at 1. The recycling tab
    // comes and goes, so it has to be added after them.
    const ListRef tabs{
        UpgradeTab(LocalizedString("Level"), levelUpTabPagePrefab, Track::A, pieceBeforeChange, piece),
        UpgradeTab(LocalizedString("Tier"), tierUpTabPagePrefab, Track::B, pieceBeforeChange, piece),
    };
    if (UnfoldingService::IsUnfolded(UIEquipmentService::RecycleFurnitureUnlockStep(targetSlot.entityType)))
        tabs.Add(RecycleTab(*piece));
    widgetData["tabs"] = tabs;
    // The base class uses the titles of the tabs as names in the metrics.
    UpdateTabData(tabs);
    FurnitureWidgetDataFactory::PopulateEquipmentDisplayData(widgetData, piece);
}

// `CallNowAndOnChange` runs this function, and updates the view after it.
void FurnitureDetailDialogPopulator::RefreshCosts() {
    const PieceRef piece = FindPiece();
    if (!piece)
        return;
    // Writes into the existing tabs instead of building new ones, because a change in the balances
    // affects only the costs and leaves the previews as they are.
    const ListRef tabs = widgetData["tabs"].AsList();
    const DictionaryRef levelTab = tabs[0].AsDictionary();
    const DictionaryRef tierTab = tabs[1].AsDictionary();
    FurnitureWidgetDataFactory::PopulateUpgradeCosts(levelTab, *piece, Track::A);
    FurnitureWidgetDataFactory::PopulateUpgradeCosts(tierTab, *piece, Track::B);
}

DictionaryRef FurnitureDetailDialogPopulator::UpgradeTab(const std::string& title, const std::string& page, Track track,
                                                         const PieceRef& pieceBeforeChange,
                                                         const PieceRef& piece) const {
    const DictionaryRef tab = TabWidgetDataHelper(title, {.pageAddress = page}).GetWidgetData();
    // Begins with empty lists, because the functions below don't set them if the track is at its maximum.
    for (const char* list : {"attributes", "requirements", "costs"})
        tab[list] = ListRef();
    // `IsUpgrading` is still true when the store reports the upgraded piece, so the numbers count
    // up after an upgrade made here, but not when the view is first filled.
    FurnitureWidgetDataFactory::PopulateUpgradePreview(tab, pieceBeforeChange, piece, track,
                                                       /*enableCountUpAnimation=*/furnitureActions->IsUpgrading());
    FurnitureWidgetDataFactory::PopulateUpgradeCosts(tab, *piece, track);
    // The track's name is part of the key, so the level tab and the tier tab store their links
    // under different keys.
    tab["navigation_link_params_" + EnumName(track)] = FurnitureWidgetDataFactory::GetNavigationLinkParams(
        /*entityType=*/{}, /*entityId=*/{}, /*slotId=*/{}, piece.Get(), track);
    return tab;
}

DictionaryRef FurnitureDetailDialogPopulator::RecycleTab(const UserEquipmentInstance& piece) const {
    const DictionaryRef link{{"equipment_id", ToText(piece.equipmentId)}};
    const DictionaryRef contents{{"navigation_link_params", link}};
    // Fills `contents` before the tab is built from it.
    FurnitureWidgetDataFactory::PopulateRecycling(contents, piece);
    const DictionaryRef tab =
        TabWidgetDataHelper(LocalizedString("Recycle"), {.pageAddress = recycleTabPagePrefab, .contents = contents})
            .GetWidgetData();
    // `contents` is only the data of the tab's page. This gives the tab itself the same link.
    tab["navigation_link_params"] = link;
    return tab;
}

void FurnitureDetailDialogPopulator::OnInfoClicked() {
    // The info view receives only the id, so nothing opens if the piece is no longer there to be
    // looked up.
    if (FindPiece())
        ViewManager::Instance().PresentView(infoView, {targetEquipmentInstanceId});
}

void FurnitureDetailDialogPopulator::OnEquipClicked() {
    targetSlot.Fill(targetEquipmentInstanceId, /*onFilled=*/{}, FurnitureSlot::PopupOf(*this));
}

void FurnitureDetailDialogPopulator::OnUnequipClicked() {
    const PieceRef piece = FindPiece();
    if (!piece)
        return;
    // Captures the view's hash instead of `this`, so the callback doesn't depend on this populator
    // when the service runs it later.
    const auto onStored = [view = GetViewController()->viewHash] {
        AudioController::Play("stinger.furniture.store");
        ViewManager::Instance().DismissView(view);
    };
    UIEquipmentService::UnequipChecked(*piece, onStored);
}

void FurnitureDetailDialogPopulator::OnRecycleClicked() {
    // Runs only after the sale. If the player declines one of the popups in `Recycle`, the view
    // stays open and no rewards are shown. As with storing a piece, the hash alone is enough to
    // dismiss the view.
    const auto onRecycled = [view = GetViewController()->viewHash](const std::vector<Ref<Reward>>& rewards) {
        RewardService::RevealRewards(rewards, RewardRevealType::REWARD_SUMMARY);
        ViewManager::Instance().DismissView(view);
    };
    furnitureActions->Recycle(targetEquipmentInstanceId, onRecycled);
}

const Registration furnitureDetailDialogPopulator([](TypeRegistry& types) {
    types.Add<FurnitureDetailDialogPopulator>();
});

} // namespace Pellory
