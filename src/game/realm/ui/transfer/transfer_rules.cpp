/*
 * Checks the rules for a move against the client's own stores. Nothing is cached, so a view must
 * ask again when a store changes or time passes. The paying item can lift some limits and sets the
 * waiting time. It may be null in each check that takes it, but then the item rule fails, and with
 * it the combined check.
 */
#include "game/realm/ui/transfer/transfer_rules.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/core/records/user.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_service.h"

namespace Pellory {

double TransferRules::HousePoints() {
    return AttributeService::Query(PelloryAttributeGroups::STATUS) +
           ResourceStore::Instance().GetDisplayedAmount(static_cast<int>(ResourceType::RES4));
}

std::optional<int> TransferRules::LivingRoomLevel() {
    const Ref<UserLandState> livingRoom = CityStore::Instance().userLands.Get(LIVING_ROOM_ID);
    return livingRoom ? livingRoom->buildingLevel : std::nullopt;
}

bool TransferRules::CanTravelToShard(const Shard& shard, const ItemRef& item) {
    if (!item || item->generic)
        return true;
    if (item->toHomeShard)
        return UserStore::Instance().GetGameUser()->homeWorldId == shard.id;
    return std::ranges::count(item->eligibleShards, shard.id) > 0;
}

bool TransferRules::IsMarchRequirementMet() {
    return RealmService::GetMyMarches().empty();
}

bool TransferRules::IsCrewRequirementMet(const ItemRef& item) {
    // With an item for any world, the leader of a crew can't move.
    const bool isForCertainWorlds = item && !item->generic;
    // A null item counts like one for any world here, so a crew's leader also fails without an
    // item.
    return isForCertainWorlds || !GroupService::IsGroupOwner();
}

bool TransferRules::IsMaxHousePointMet(const Shard& shard) {
    return !shard.maximumTransferPower || HousePoints() <= *shard.maximumTransferPower;
}

bool TransferRules::IsMaxLivingRoomLevelMet(const Shard& shard) {
    // The limit is inclusive: with a limit of 10, level 10 passes and 11 fails. An unknown level
    // counts as 0.
    return !shard.maximumTransferTownhallLevel || LivingRoomLevel().value_or(0) <= *shard.maximumTransferTownhallLevel;
}

bool TransferRules::AreMightRequirementsMet(const Shard& shard, const ItemRef& item) {
    return (item && item->overrideMaxMightRequirement) || (IsMaxHousePointMet(shard) && IsMaxLivingRoomLevelMet(shard));
}

bool TransferRules::IsItemRequirementMet(const ItemRef& item) {
    return item && InventoryService::GetOwnedCount(item->id) >= item->requiredCount;
}

bool TransferRules::AreAllRequirementsMet(const Shard& shard, const ItemRef& item) {
    // Doesn't check that the item is valid for this world; ViewCitiesPopulator asks
    // CanTravelToShard first. Its OnTransfer tests the same rules in the same order to choose a
    // popup, so a new rule must be added there too.
    return IsMarchRequirementMet() && IsCrewRequirementMet(item) && AreMightRequirementsMet(shard, item) &&
           IsCooldownRequirementMet(item) && IsItemRequirementMet(item);
}

double TransferRules::CooldownLeft(const ItemRef& item) {
    const std::optional<double> lastTransfer = UserStore::Instance().GetGameUser()->lastShardTransfer;
    if (!lastTransfer || (item && item->cooldownPeriod <= 0))
        return 0;
    const auto cooldownPeriod = item ? item->cooldownPeriod : 0;
    // For example, after a move at 1000 with a period of 600, this gives 400 at server time 1200
    // and -100 at 1700.
    return *lastTransfer + cooldownPeriod - TimeSyncStore::Instance().CurrentServerTimestamp();
}

} // namespace Pellory
