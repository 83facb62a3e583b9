/*
 * Holds the bodies of the codec for references to table records, and instantiates it for each
 * record type that the tables use. Reading goes from the JSON reader straight to the streaming
 * function of the engine, while writing goes through the ordinary codec and yields a Value.
 * ExpectNull is a separate helper for places where null is the only other input allowed. Because
 * the template bodies are here and not in a header, the list at the end decides which record types
 * other source files can link to.
 */
#include "game/core/model/table_codec.h"

#include "game/equipment/model/equipment.h"
#include "game/equipment/model/equipment_attribute.h"
#include "game/equipment/model/equipment_product.h"
#include "game/equipment/model/equipment_sell_value.h"
#include "game/equipment/model/equipment_slot.h"
#include "game/equipment/model/equipment_style.h"
#include "game/equipment/model/equipment_upgrade.h"
#include "game/events/model/check_in.h"
#include "game/events/model/clan_chest.h"
#include "game/events/model/competition.h"
#include "game/heroes/model/hero.h"
#include "game/heroes/model/hero_level_curve.h"
#include "game/heroes/model/hero_rank.h"
#include "game/heroes/model/hero_tier.h"
#include "game/heroes/model/pve_hero.h"
#include "game/heroes/model/skill.h"
#include "game/heroes/model/skill_attribute.h"
#include "game/home/model/building.h"
#include "game/home/model/land_detail.h"
#include "game/home/model/lobby.h"
#include "game/inventory/model/counter_unit.h"
#include "game/inventory/model/energy.h"
#include "game/inventory/model/inventory_category.h"
#include "game/inventory/model/resource.h"
#include "game/inventory/model/reward_deep_link.h"
#include "game/realm/model/abstract_pve.h"
#include "game/realm/model/interior.h"
#include "game/realm/model/resource_node.h"
#include "game/realm/model/reward_dump.h"
#include "game/realm/model/world_pve.h"
#include "game/research/model/action_record.h"
#include "game/research/model/attribute.h"
#include "game/research/model/requirement.h"
#include "game/services/model/reward_proxy.h"
#include "game/services/model/unfolding.h"
#include "game/social/groups/model/group_role.h"
#include "game/store/model/store_layout.h"
#include "game/store/model/subscription.h"
#include "game/story/model/story_quest.h"
#include "game/story/model/story_quest_stage.h"
#include "game/story/model/tutorial_stage.h"
#include "runtime/fields.h"

namespace Pellory {

// Takes one whole value from the reader, whatever it is, so the reader has moved past it in either
// case. A null passes silently. With the container "list" and the input 5, the context gets "list"
// as what was expected and 5 as what was found.
void ExpectNull(JsonReader& reader, std::string_view container, const ReadContext& context) {
    if (const Value found = reader.ReadValue(); !found.IsNull())
        context.FailExpected(container, found);
}

// Passes on the reader itself instead of first reading a Value from it, as ExpectNull does. The
// target is filled in place, so there is no result to return.
template <class T>
void TableCodec<Ref<T>>::Read(JsonReader& reader, Ref<T>& target, ReadContext& context) {
    Engine::Detail::Stream(reader, target, context);
}

// Adds nothing to the form that the ordinary codec gives a reference, so a change to that codec
// also changes what is written here. Only reading has a path of its own.
template <class T>
Value TableCodec<Ref<T>>::Write(const Ref<T>& source, WriteContext& context) {
    return Codec<Ref<T>>::Write(source, context);
}

// These lines must stay below the two definitions above, because an explicit instantiation covers
// only the members that are defined by then. To support another record, include its header and add
// one line. Without it, a source file that uses the codec for that record compiles but fails to
// link. A type may be listed only once. The list is alphabetical for the reader's sake, as the
// order has no effect.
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
// The 1D and the 2D curve are different types, so each needs its own line here, as do those for
// attributes and upgrade costs.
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
// The codecs for Hero and PveHero are unrelated types, whatever the relation between the records,
// so neither line can stand in for the other.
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
