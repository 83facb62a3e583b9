/*
 * Answers questions about a furniture reward by looking up its id in the equipment tables anew on
 * each call. Texts and sort order come from the equipment row, and the asset and display
 * properties from its base style. Two answers have other sources: the rarity is read from the
 * reward itself, and the owned amount from the player's pieces. An id without a row gives no
 * detail, no properties, sort order 0 and not giftable.
 */
#include "game/equipment/model/equipment_reward_detail_factory.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_style.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

// Null if the equipment, its style row or the style in that row is null, so callers need a single
// check.
Ref<PelloryEquipmentStyleDetails> BaseStyleOf(const Ref<Equipment>& equipment) {
    const auto styleRecord = equipment ? TechTreeStore::Tables().equipmentStyles[equipment->baseStyleId] : nullptr;
    return styleRecord ? styleRecord->style : nullptr;
}

} // namespace

bool EquipmentRewardDetailFactory::ShouldDisplayReward(int rewardId) const {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(rewardId);
    return IsActiveRow(equipment);
}

std::optional<Reward::Detail> EquipmentRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(rewardId);
    if (!equipment)
        return std::nullopt;
    // A missing style doesn't suppress the detail: the name and description stay, and the default
    // asset takes the place of the style's own.
    const Ref<PelloryEquipmentStyleDetails> style = BaseStyleOf(equipment);
    return Reward::Detail{.name = equipment->name,
                          .description = equipment->description,
                          .assetName =
                              style ? style->assetName : UserEquipmentInstanceExtension::DEFAULT_EQUIPMENT_ASSET};
}

Dictionary<std::string, std::string> EquipmentRewardDetailFactory::GetDisplayProperties(int rewardId) const {
    const Ref<PelloryEquipmentStyleDetails> style = BaseStyleOf(PelloryEquipmentExtension::Find(rewardId));
    return style ? style->displayProperties : Dictionary<std::string, std::string>();
}

RewardSortKey EquipmentRewardDetailFactory::GetSortKey(int rewardId) const {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(rewardId);
    return {EQUIPMENT_SORT_GROUP, equipment ? equipment->sortOrder : 0};
}

// The equipment id is ignored, because the rarity belongs to the piece being granted and not to
// its kind.
std::optional<int> EquipmentRewardDetailFactory::GetRarity(int, const ICloneableRewardInfo* reward) const {
    const std::optional<SharedDictionary> properties = reward ? reward->Properties() : std::nullopt;
    if (!properties)
        return std::nullopt;
    const auto rarity = properties->Get(PelloryEquipmentExtension::RARITY_PROGRESSION_REWARD_PROPERTY).TryAs<int64_t>();
    // Saturating keeps a value beyond the range of int at the limit instead of wrapping it:
    // 2147483648 becomes 2147483647 before the conversion to the displayed rarity.
    return rarity ? std::optional(PelloryEquipmentExtension::ToDisplayRarity(SaturatingCast<int>(*rarity)))
                  : std::nullopt;
}

// The offset isn't applied; the result is the plain count of owned pieces.
int64_t EquipmentRewardDetailFactory::GetOwnedAmount(int rewardId, int) const {
    return EquipmentService::GetOwnedInstanceCount(rewardId);
}

bool EquipmentRewardDetailFactory::IsGiftable(int rewardId) const {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(rewardId);
    return equipment && PelloryEquipmentExtension::IsGiftable(*equipment);
}

} // namespace Pellory
