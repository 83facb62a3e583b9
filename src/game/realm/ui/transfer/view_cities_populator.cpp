#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/boot/pellory_application.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/groups/model/group_store.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/model/calls/shard_api.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/transfer/realm_transfer_messaging.h"
#include "game/realm/ui/transfer/transfer_rules.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists the worlds with their requirements, so that the player can move to another world. After a move, the game
/// restarts.
class ViewCitiesPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ViewCitiesPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { cooldownTicks.Clear(); }

private:
    using ItemRef = TransferRules::ItemRef;

    void LoadWorlds();
    void OnWorlds(const std::vector<Ref<Shard>>& answer);
    void LoadTransferItems();

    void Refill();
    DictionaryRef GetOwnStatsRow() const;
    DictionaryRef GetWorldRow(const Ref<Shard>& world) const;
    ListRef GetTransferButtons(const Ref<Shard>& world) const;
    static std::string GetCooldownText(const ItemRef& item);
    void StartCooldown();
    void UpdateCooldown();

    void OnTransfer(const Ref<Shard>& world, const ItemRef& item);
    void OfferToShowMarches() const;
    void OfferToShowCrew() const;
    void OfferToBuyItems(const RealmTransferCounterUnit& item);
    void ConfirmTransfer(const Shard& world, const RealmTransferCounterUnit& item);
    void SendTransfer(int worldId, int itemId);
    static void OnTransferred(const RealmTransferMessaging& texts);

    Ref<RealmTransferMessaging> realmTransferMessaging;
    /// The row that the view shows if there are no worlds to list.
    const DictionaryRef loadingOrFailedRow{{"cell_identifier", "no_cities"}};
    AwaitedList awaitedWorlds{*this, loadingOrFailedRow};
    /// The worlds in the list. The server calls them shards. The player's current world comes first.
    std::vector<Ref<Shard>> worlds;
    std::vector<ItemRef> transferItems;
    /// The item with which the player can move to any world. Null if there is none.
    ItemRef itemForAnyWorld;
    ObservationSet cooldownTicks;
    bool isTransferring = false;
};

std::string Shortened(int64_t amount) {
    return LocalizationUtility::FormatTruncatedDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

std::string NoLimit() {
    return LocalizedString("None");
}

} // namespace

void ViewCitiesPopulator::RuntimeInitialize() {
    AddCallback("on_transfer", &ViewCitiesPopulator::OnTransfer);
    widgetData["is_loading"] = true;
    LoadWorlds();
    LoadTransferItems();
}

void ViewCitiesPopulator::LoadWorlds() {
    const auto onWorlds = [this](const Ref<Shards>& answer) { OnWorlds(answer->shards); };
    const auto call = awaitedWorlds.TrackCall(/*repeatAfterFailure=*/{this, &ViewCitiesPopulator::LoadWorlds});
    ShardAPI::GetTransferableShards({this, call.OnSuccess(onWorlds)}, {this, call.OnFailure()},
                                    /*retry=*/true);
}

void ViewCitiesPopulator::OnWorlds(const std::vector<Ref<Shard>>& answer) {
    worlds = answer;
    const int currentId = RealmStore::Instance().CurrentWorldId();
    // Sorts the worlds by id, but the player's current world comes first.
    SortBy(worlds, [currentId](const Ref<Shard>& world) { return world->id == currentId ? -1 : world->id; });
    widgetData["is_loading"] = false;
    Refill();
}

void ViewCitiesPopulator::LoadTransferItems() {
    transferItems = InventoryService::GetItemsOfType<RealmTransferCounterUnit>(CounterUnit::Type::RealmTransfer);
    SortBy(transferItems, [](const ItemRef& item) { return item->sortType; });
    for (const ItemRef& item : transferItems) {
        // The other items are only for certain worlds.
        if (item->generic)
            itemForAnyWorld = item;
    }
}

void ViewCitiesPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&ViewCitiesPopulator::Refill, ItemStore::Instance().userItems,
                       RealmStore::Instance().userMarches, GroupStore::Instance().groupInfo);
    StartCooldown();
}

void ViewCitiesPopulator::Refill() {
    const ListRef rows{GetOwnStatsRow(),
                       DictionaryRef{{"cell_identifier", "city_title"}, {"total_city_amount", worlds.size()}}};
    for (const Ref<Shard>& world : worlds)
        rows.Add(GetWorldRow(world));
    // In place of an empty list, the view shows the state of the call, such as a failure. `awaitedWorlds` writes it
    // into the row.
    awaitedWorlds.SetIsEmpty(worlds.empty());
    if (worlds.empty())
        rows.Add(loadingOrFailedRow);
    widgetData["city_list"] = rows;
}

DictionaryRef ViewCitiesPopulator::GetOwnStatsRow() const {
    return {{"cell_identifier", "my_stats"},
            {"house_point_number", Shortened(SaturatingCast<int64_t>(TransferRules::HousePoints()))},
            {"livingroom_level", TransferRules::LivingRoomLevel()},
            {"cooldown_timer_text", GetCooldownText(itemForAnyWorld)}};
}

DictionaryRef ViewCitiesPopulator::GetWorldRow(const Ref<Shard>& world) const {
    const std::optional<int> maxHousePoints = world->maximumTransferPower,
                             maxLevel = world->maximumTransferTownhallLevel;
    // The present view uses neither "is_met_requirements" nor "override_restrictions".
    return {{"cell_identifier", "city"},
            {"is_your_city", world->id == RealmStore::Instance().CurrentWorldId()},
            {"is_met_requirements", true},
            {"city_name_text", world->name},
            {"city_id_text", world->id},
            {"max_house_point_requirement_number", maxHousePoints ? Shortened(*maxHousePoints) : NoLimit()},
            {"max_livingroom_level_requirement_number", maxLevel ? std::to_string(*maxLevel) : NoLimit()},
            {"is_met_max_house_point", TransferRules::IsMaxHousePointMet(*world)},
            {"is_met_max_livingroom_lv", TransferRules::IsMaxLivingRoomLevelMet(*world)},
            {"city_player_amount_number", world->spawnedUserCount},
            {"override_restrictions", false},
            {"realm_transfer_button_list", GetTransferButtons(world)}};
}

ListRef ViewCitiesPopulator::GetTransferButtons(const Ref<Shard>& world) const {
    const ListRef buttons;
    for (const ItemRef& item : transferItems) {
        const bool isValidForWorld = TransferRules::CanTravelToShard(*world, item);
        if (isValidForWorld)
            buttons.Add(
                DictionaryRef{{"cost_icon_address", item->assetName},
                              {"cost_amount", item->requiredCount},
                              {"is_met_cost", TransferRules::IsItemRequirementMet(item)},
                              {"counter_unit", item},
                              {"transfer_params", ListRef{world, item}},
                              {"is_eligible_for_transfer", TransferRules::AreAllRequirementsMet(*world, item)}});
    }
    return buttons;
}

std::string ViewCitiesPopulator::GetCooldownText(const ItemRef& item) {
    const double seconds = TransferRules::CooldownLeft(item);
    return seconds > 0 ? LocalizationUtility::FormatTimeSpan(TimeSpan::FromSeconds(seconds))
                       : LocalizedString("Ready to move").ToString();
}

void ViewCitiesPopulator::StartCooldown() {
    cooldownTicks.Clear();
    cooldownTicks.Observe(TimerObservations::Ticks, {this, &ViewCitiesPopulator::UpdateCooldown});
    UpdateCooldown();
}

void ViewCitiesPopulator::UpdateCooldown() {
    // Each item has its own cooldown. The countdown on the screen is that of the item with which the player can move to
    // any world.
    if (TransferRules::IsCooldownRequirementMet(itemForAnyWorld)) {
        cooldownTicks.Clear();
        // Without a cooldown, the player may be able to move, so this updates the buttons.
        Refill();
    } else {
        const DictionaryRef ownStatsRow = widgetData["city_list"].As<ListRef>().Get(0).As<DictionaryRef>();
        ownStatsRow["cooldown_timer_text"] = GetCooldownText(itemForAnyWorld);
    }
    SetDirty();
}

void ViewCitiesPopulator::OnTransfer(const Ref<Shard>& world, const ItemRef& item) {
    // The player pays for the move with `item`, which can allow exceptions to some of the rules below.
    const RealmTransferMessaging& texts = *realmTransferMessaging;
    if (isTransferring)
        return;
    if (!TransferRules::IsMarchRequirementMet())
        OfferToShowMarches();
    else if (!TransferRules::IsCrewRequirementMet(item))
        OfferToShowCrew();
    else if (!TransferRules::AreMightRequirementsMet(*world, item)) // The player is too strong for this city.
        AlertPopupController::Instance().Show(texts.overMightRequirementTitle, texts.overMightRequirementText,
                                              texts.overMightRequirementConfirmText);
    else if (!TransferRules::IsCooldownRequirementMet(item))
        AlertPopupController::Instance().Show(
            texts.inCooldownTitle, Format(texts.inCooldownText, GetCooldownText(item)), texts.inCooldownConfirmText);
    else if (!TransferRules::IsItemRequirementMet(item))
        OfferToBuyItems(*item);
    else
        ConfirmTransfer(*world, *item);
}

void ViewCitiesPopulator::OfferToShowMarches() const {
    const RealmTransferMessaging& texts = *realmTransferMessaging;
    // Players can't move to another city while they have marches. The march overlay's own layer is behind this dialog,
    // so this opens it in a layer in front.
    const auto showMarches = [] {
        ViewManager::Instance().PresentView(
            {PelloryViewConstants::Instance().viewMarchOverlay.viewAddress, PelloryViewConstants::LayerButtonPop()});
    };
    ConfirmationPopupController::Instance().Show(texts.marchInRealmTitle, texts.marchInRealmText, showMarches,
                                                 texts.marchInRealmConfirmText, texts.marchInRealmCancelText);
}

void ViewCitiesPopulator::OfferToShowCrew() const {
    // To move with an item for any world, the leader of a crew must first leave the crew or make another member its
    // leader.
    const RealmTransferMessaging& texts = *realmTransferMessaging;
    const auto showCrew = [] {
        if (const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val())
            ViewPresentorUtility::PresentViewInFront(PelloryViewConstants::Instance().viewGroupInfoDialog,
                                                     GroupInfoPopulator::BuildArgs(*groupId));
    };
    ConfirmationPopupController::Instance().Show(texts.crewLeaderTitle, texts.crewLeaderText, showCrew,
                                                 texts.crewLeaderConfirmText, texts.crewLeaderCancelText);
}

void ViewCitiesPopulator::OfferToBuyItems(const RealmTransferCounterUnit& item) {
    const RealmTransferMessaging& texts = *realmTransferMessaging;
    // Passes no callbacks, because the list observes the player's items, and updates by itself after a purchase.
    const auto offer = [neededItems = New<Reward>(RewardType::ITEM, item.id, item.requiredCount)] {
        UIInventoryService::DisplayViewIfCostsUnmet({neededItems}, /*onUnavailable=*/{}, /*onBuy=*/{},
                                                    /*dismissViewsUnderneath=*/false);
    };
    ConfirmationPopupController::Instance().Show(texts.notEnoughItemsTitle, texts.notEnoughItemsText, offer,
                                                 texts.notEnoughItemsConfirmText, texts.notEnoughItemsCancelText);
}

void ViewCitiesPopulator::ConfirmTransfer(const Shard& world, const RealmTransferCounterUnit& item) {
    const RealmTransferMessaging& texts = *realmTransferMessaging;
    ConfirmationPopupController::Instance().Show(
        texts.confirmationTitle, Format(texts.confirmationSubTitle, world.name),
        {this, [this, worldId = world.id, itemId = item.id] { SendTransfer(worldId, itemId); }}, texts.confirmationText,
        texts.confirmationCancelText, {.imageAsset = item.assetName, .type = ConfirmationPopupType::WithImage});
}

void ViewCitiesPopulator::SendTransfer(int worldId, int itemId) {
    if (isTransferring)
        return;
    isTransferring = true;
    const auto onFailure = [this](const Value&, const std::string&) { isTransferring = false; };
    // The success callback isn't bound to this screen, so the game restarts even if the screen has closed in the
    // meantime.
    ShardAPI::TransferUser(
        worldId, itemId, [texts = realmTransferMessaging](const Value&) { OnTransferred(*texts); },
        GetPlayerFacingFailureCallback({this, onFailure}), /*retry=*/true);
}

void ViewCitiesPopulator::OnTransferred(const RealmTransferMessaging& texts) {
    AlertPopupController::Instance().Show(texts.restartTitle, texts.restartMessage, LocalizedString("Continue"),
                                          [] { PelloryApplication::Restart(); });
}

void ViewCitiesPopulator::Describe(Fields<ViewCitiesPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("messaging", &ViewCitiesPopulator::realmTransferMessaging);
}

const Registration viewCitiesPopulator([](TypeRegistry& types) { types.Add<ViewCitiesPopulator>(); });

} // namespace Pellory
