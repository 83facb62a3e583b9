/*
 * Answers conditions on the items and resources that the player owns. In both factories, the name,
 * value, asset and detail parameters describe a single leaf, while `EvalPrerequisite` gives the
 * rule a function that looks up the owned amount by id. The value of a leaf comes from that same
 * function, so the amount reported for a condition agrees with the one that decides it.
 */
#include "game/inventory/ui/inventory_prerequisites.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward_model_utility.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_utility.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

constexpr const char* unknownItem = "Unknown Item";

/// Returns how much of the resource the player owns, rounded down to whole units. The result is in hundredths, like the
/// amounts in the conditions.
int64_t OwnedHundredths(int resourceType) {
    // A resource without a record counts as 0. Truncating must come before the multiplication: an
    // amount of 12.75 gives 1200, whereas the reverse order would give 1275 and count the
    // fraction.
    const Ref<UserResource> ownedResource = ResourceStore::Instance().serverResources.Get(resourceType);
    return ownedResource ? SaturatingCast<int64_t>(std::trunc(ownedResource->amount) * 100.0) : 0;
}

// Null means that the leaf is incomplete or that no item was found, so callers must check the
// result.
Ref<CounterUnit> ItemOf(const BasicPrerequisite& leaf) {
    return leaf.HasIdAndOperand() ? InventoryService::GetItem(*leaf.prerequisiteId) : nullptr;
}

// An incomplete leaf has no details to open, which the empty result tells the caller.
std::optional<ListRef> RewardDetailParams(RewardType rewardType, const BasicPrerequisite& leaf) {
    if (!leaf.HasIdAndOperand())
        return std::nullopt;
    return RewardModelUtility::BuildRewardDetailArgs(rewardType, *leaf.prerequisiteId, /*amount=*/{},
                                                     /*showOwnedCount=*/true,
                                                     &PelloryViewConstants::Instance().viewRewardDetailPopup);
}

} // namespace

std::string ItemsOwnedPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdAndOperand())
        return unknownItem;
    const Ref<CounterUnit> item = ItemOf(leaf);
    // An operand of 3 and an item called "Key" give "3 Key". If the item isn't found, the number
    // stays: "3 Unknown Item".
    return Format("{0} {1}", leaf.operand, item ? item->name : unknownItem);
}

int64_t ItemsOwnedPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? InventoryService::GetOwnedCount(*leaf.prerequisiteId) : 0;
}

std::string ItemsOwnedPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const Ref<CounterUnit> item = ItemOf(leaf);
    return item ? item->assetName : "";
}

std::optional<ListRef>
ItemsOwnedPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    return RewardDetailParams(RewardType::ITEM, leaf);
}

PrerequisiteEvalResult ItemsOwnedPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // Passes the function and not a count, because the ids to look up come from the rule.
    return rule.EvalById(&InventoryService::GetOwnedCount);
}

std::string UserResourcesPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    const Ref<ResourceInfo> info =
        leaf.HasIdAndOperand() ? TechTreeStore::Tables().resourceInfos[*leaf.prerequisiteId] : nullptr;
    return info ? info->name : "Unknown Resource";
}

int64_t UserResourcesPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? OwnedHundredths(*leaf.prerequisiteId) : 0;
}

std::string UserResourcesPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    // Needs only the id, so a leaf without an operand still gets its asset, unlike its name and
    // value.
    return leaf.prerequisiteId ? ResourceUtility::GetResourceAssetName(*leaf.prerequisiteId) : "";
}

std::optional<ListRef>
UserResourcesPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    return RewardDetailParams(RewardType::RESOURCE, leaf);
}

PrerequisiteEvalResult UserResourcesPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // The operands are in hundredths, so the rule must not see plain units: 500 owned units are
    // compared as 50000.
    return rule.EvalById(&OwnedHundredths);
}

} // namespace Pellory
