#include "game/core/tables/table_codec.h"

#include "game/common/records/reward_proxy.h"
#include "game/common/records/unfolding.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_attribute.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/equipment_sell_value.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/equipment_style.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "game/events/records/check_in.h"
#include "game/events/records/clan_chest.h"
#include "game/events/records/competition.h"
#include "game/groups/records/group_role.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"
#include "game/home/records/building.h"
#include "game/home/records/land_detail.h"
#include "game/home/records/lobby.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/inventory_category.h"
#include "game/inventory/records/resource.h"
#include "game/inventory/records/reward_deep_link.h"
#include "game/realm/records/abstract_pve.h"
#include "game/realm/records/interior.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "game/research/records/action_record.h"
#include "game/research/records/attribute.h"
#include "game/research/records/requirement.h"
#include "game/store/records/store_layout.h"
#include "game/store/records/subscription.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/tutorial_stage.h"
#include "runtime/fields.h"

namespace Pellory {

void ExpectNull(JsonReader& reader, std::string_view container, const ReadContext& context) {
    if (const Value found = reader.ReadValue(); !found.IsNull())
        context.FailExpected(container, found);
}

template <class T>
void TableCodec<Ref<T>>::Read(JsonReader& reader, Ref<T>& target, ReadContext& context) {
    Engine::Detail::Stream(reader, target, context);
}

template <class T>
Value TableCodec<Ref<T>>::Write(const Ref<T>& source, WriteContext& context) {
    return Codec<Ref<T>>::Write(source, context);
}

template struct TableCodec<Ref<ActionRecord>>;
template struct TableCodec<Ref<AttributeCurve>>;
template struct TableCodec<Ref<AttributeGroup>>;
template struct TableCodec<Ref<AttributeView>>;
template struct TableCodec<Ref<Building>>;
template struct TableCodec<Ref<CheckInRewardTrack>>;
template struct TableCodec<Ref<ClanChest>>;
template struct TableCodec<Ref<ClanChestGroup>>;
template struct TableCodec<Ref<Competition>>;
template struct TableCodec<Ref<CounterUnit>>;
template struct TableCodec<Ref<Energy>>;
template struct TableCodec<Ref<EquipEligibilityGroupItem>>;
template struct TableCodec<Ref<Equipment>>;
template struct TableCodec<Ref<EquipmentAttribute1DCurveItem>>;
template struct TableCodec<Ref<EquipmentAttribute2DCurve>>;
template struct TableCodec<Ref<EquipmentAttributeClusterItem>>;
template struct TableCodec<Ref<EquipmentAttributePool>>;
template struct TableCodec<Ref<EquipmentProduct>>;
template struct TableCodec<Ref<EquipmentSellValue1DCurve>>;
template struct TableCodec<Ref<EquipmentSellValue2DCurve>>;
template struct TableCodec<Ref<EquipmentSlotItemView>>;
template struct TableCodec<Ref<EquipmentUpgradeCost1DCurve>>;
template struct TableCodec<Ref<EquipmentUpgradeCost2DCurve>>;
template struct TableCodec<Ref<EquipmentUpgradeTrackItem>>;
template struct TableCodec<Ref<EquipmentXPCurveItem>>;
template struct TableCodec<Ref<GroupPermission>>;
template struct TableCodec<Ref<GroupRole>>;
template struct TableCodec<Ref<Hero>>;
template struct TableCodec<Ref<HeroAbility>>;
template struct TableCodec<Ref<HeroHealCost>>;
template struct TableCodec<Ref<HeroLevelCurve>>;
template struct TableCodec<Ref<HeroLevelStat>>;
template struct TableCodec<Ref<HeroRank>>;
template struct TableCodec<Ref<HeroTier>>;
template struct TableCodec<Ref<HeroTierSkill>>;
template struct TableCodec<Ref<IapSubscriptionAttribute>>;
template struct TableCodec<Ref<InteriorMapping>>;
template struct TableCodec<Ref<InteriorTag>>;
template struct TableCodec<Ref<InventoryCategory>>;
template struct TableCodec<Ref<LandDetail>>;
template struct TableCodec<Ref<LandEquipmentSlotGroup>>;
template struct TableCodec<Ref<Lobby>>;
template struct TableCodec<Ref<PelloryEquipmentStyle>>;
template struct TableCodec<Ref<PveHero>>;
template struct TableCodec<Ref<PveHeroStat>>;
template struct TableCodec<Ref<Requirement>>;
template struct TableCodec<Ref<RequirementCategory>>;
template struct TableCodec<Ref<ResourceInfo>>;
template struct TableCodec<Ref<ResourceNode>>;
template struct TableCodec<Ref<RewardDeepLink>>;
template struct TableCodec<Ref<RewardDump>>;
template struct TableCodec<Ref<RewardProxy>>;
template struct TableCodec<Ref<Skill>>;
template struct TableCodec<Ref<SkillAttribute>>;
template struct TableCodec<Ref<SkillEncounterAttribute>>;
template struct TableCodec<Ref<SkillLevel>>;
template struct TableCodec<Ref<StoreDisplayTab>>;
template struct TableCodec<Ref<StoryQuest>>;
template struct TableCodec<Ref<StoryQuestStage>>;
template struct TableCodec<Ref<StoryQuestTab>>;
template struct TableCodec<Ref<Tag>>;
template struct TableCodec<Ref<TutorialStage>>;
template struct TableCodec<Ref<Unfolding>>;
template struct TableCodec<Ref<WorldPve>>;

} // namespace Pellory
