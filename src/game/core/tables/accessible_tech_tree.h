#pragma once

#include "game/core/tables/table_records.h"
#include "game/core/tables/tech_tree_view.h"

namespace Pellory {

struct TechTree;

struct AccessibleStringsTechTree {
    TechTreeDictionary<std::string, std::string> generic;
};

/// The configuration tables as the game reads them: `tables.items[id]` is the item, or null.
class AccessibleTechTree : public Object {
public:
    /// The tables must have been validated.
    explicit AccessibleTechTree(Ref<TechTree> techTree);
    ~AccessibleTechTree() override;

    int Version() const;
    int DataModelVersion() const;
    bool IsPartial() const;
    const std::optional<std::string>& TechTreeLanguage() const;

    /// How many entries each table has.
    std::string ToString() const override;

    TechTreeDictionary<int, Ref<AttributeCurve>> attributeCurves;
    TechTreeDictionary<std::string, Dictionary<std::string, std::vector<Ref<AttributeGroup>>>> attributeGroupSets;
    TechTreeDictionary<std::string, Ref<AttributeView>> attributes;
    TechTreeDictionary<int, Ref<Building>> buildings;
    TechTreeDictionary<int, Ref<ClanChest>> clanChests;
    TechTreeDictionary<int, Ref<ClanChestGroup>> clanChestGroups;
    TechTreeDictionary<int, Ref<Competition>> competitions;
    TechTreeDictionary<int, Ref<Energy>> energy;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentAttribute1DCurveItem>>> equipmentAttribute1dCurves;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentAttribute2DCurve>>> equipmentAttribute2dCurves;
    TechTreeDictionary<std::string, Ref<EquipmentAttributePool>> equipmentAttributePools;
    TechTreeDictionary<std::string, Dictionary<std::string, Ref<EquipmentAttributeClusterItem>>>
        equipmentAttributeClusters;
    TechTreeDictionary<int64_t, Dictionary<std::string, Ref<EquipmentProduct>>> equipmentProducts;
    TechTreeDictionary<std::string, Dictionary<int, std::vector<Ref<EquipmentSellValue1DCurve>>>>
        equipmentSellValue1dCurves;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentSellValue2DCurve>>> equipmentSellValue2dCurves;
    TechTreeDictionary<std::string, Dictionary<std::string, Ref<EquipmentSlotItemView>>> equipmentSlotGroups;
    TechTreeDictionary<std::string, std::vector<Ref<EquipEligibilityGroupItem>>> equipEligibilityGroups;
    TechTreeDictionary<std::string, Ref<PelloryEquipmentStyle>> equipmentStyles;
    TechTreeDictionary<std::string, Dictionary<int, std::vector<Ref<EquipmentUpgradeCost1DCurve>>>>
        equipmentUpgradeCost1dCurves;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentUpgradeCost2DCurve>>> equipmentUpgradeCost2dCurves;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentUpgradeTrackItem>>> equipmentUpgradeTracks;
    TechTreeDictionary<int64_t, Ref<Equipment>> equipment;
    TechTreeDictionary<std::string, Dictionary<int, Ref<EquipmentXPCurveItem>>> equipmentXpCurves;
    TechTreeDictionary<int, Ref<GroupPermission>> groupPermissions;
    TechTreeDictionary<int, Ref<GroupRole>> groupRoles;
    TechTreeDictionary<int, Ref<HeroAbility>> heroAbilities;
    TechTreeDictionary<std::string, std::vector<Ref<HeroHealCost>>> heroHealCosts;
    TechTreeDictionary<int, Ref<HeroLevelCurve>> heroLevelCurves;
    TechTreeDictionary<int, Dictionary<std::string, Ref<HeroLevelStat>>> heroLevelStats;
    TechTreeDictionary<int, Dictionary<int, Ref<HeroRank>>> heroRanks;
    TechTreeDictionary<int, Dictionary<int, std::vector<Ref<HeroTierSkill>>>> heroTierSkills;
    TechTreeDictionary<int, Dictionary<int, Ref<HeroTier>>> heroTiers;
    TechTreeDictionary<int, Ref<Hero>> heroes;
    TechTreeDictionary<std::string, std::vector<Ref<IapSubscriptionAttribute>>> iapSubscriptionAttributes;
    TechTreeDictionary<int, Dictionary<int, Ref<InteriorMapping>>> interiorMappings;
    TechTreeDictionary<int, Dictionary<int, Dictionary<std::string, Ref<InteriorMapping>>>> interiorMappingsV2;
    TechTreeDictionary<int, std::vector<Ref<InteriorTag>>> interiorTags;
    TechTreeDictionary<int, Ref<InventoryCategory>> inventoryCategories;
    TechTreeDictionary<int, Ref<CounterUnit>> items;
    TechTreeDictionary<int, Ref<LandDetail>> landDetails;
    TechTreeDictionary<int, Ref<LandEquipmentSlotGroup>> landEquipmentSlotGroups;
    TechTreeDictionary<int, Ref<Lobby>> lobbies;
    TechTreeDictionary<int, Dictionary<std::string, Ref<PveHeroStat>>> pveHeroStats;
    TechTreeDictionary<int, Ref<PveHero>> pveHeroes;
    TechTreeDictionary<int, Ref<WorldPve>> pves;
    TechTreeList<Ref<RequirementCategory>> requirementCategories;
    TechTreeDictionary<int, Ref<Requirement>> requirements;
    TechTreeDictionary<int, Ref<ResourceInfo>> resourceInfos;
    TechTreeDictionary<int, Ref<ResourceNode>> resourceNodes;
    TechTreeDictionary<int, Dictionary<int, Ref<RewardDeepLink>>> rewardDeepLinks;
    TechTreeDictionary<int, std::vector<Ref<RewardProxy>>> rewardProxies;
    TechTreeDictionary<std::string, std::vector<Ref<SkillAttribute>>> skillAttributes;
    TechTreeDictionary<std::string, std::vector<Ref<SkillEncounterAttribute>>> skillEncounterAttributes;
    TechTreeDictionary<std::string, Dictionary<int, Ref<SkillLevel>>> skillLevels;
    TechTreeDictionary<std::string, Ref<Skill>> skills;
    TechTreeDictionary<int, Ref<StoryQuest>> storyQuests;
    TechTreeDictionary<int, Ref<StoryQuestStage>> storyQuestStages;
    AccessibleStringsTechTree strings;
    TechTreeDictionary<std::string, Ref<Tag>> tags;
    TechTreeDictionary<int, Ref<StoreDisplayTab>> storeDisplayTabs;
    TechTreeDictionary<int, Dictionary<int, Ref<TutorialStage>>> tutorials;
    /// Grouped by feature when the view is made; unlike the others, it does not follow a merge.
    TechTreeDictionary<std::string, std::vector<Ref<Unfolding>>> unfoldings;
    TechTreeDictionary<int, Ref<StoryQuestTab>> storyQuestTabs;
    TechTreeDictionary<std::string, Ref<ActionRecord>> actionRecords;
    TechTreeDictionary<int, Ref<CheckInRewardTrack>> checkinRewardTracks;
    TechTreeDictionary<int, Ref<RewardDump>> rewardDumps;

private:
    Ref<TechTree> techTree;
};

} // namespace Pellory
