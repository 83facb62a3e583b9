#pragma once

#include "game/core/tables/table_records.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <memory>

namespace Pellory {

/// The server's own texts.
struct StringsTechTree {
    Dictionary<std::string, std::string> generic;

    static void Describe(Fields<StringsTechTree>& fields);
};

/// The game's configuration tables, as the store keeps them. Everything else reads them through an
/// `AccessibleTechTree`. `TechTreeTable::All` lists them.
struct TechTree : Object {
    /// Null while absent. The views share it, so it is changed in place.
    template <class Content>
    using Table = std::shared_ptr<Content>;

    int version = 0;
    /// The layout of the records that the tables were read into.
    int dataModelVersion = 0;
    /// Whether this holds only some of the server's tables.
    bool isPartial = false;
    /// The language of the tables' texts.
    std::optional<std::string> techTreeLanguage;

    Table<Dictionary<int, Ref<AttributeCurve>>> attributeCurves;
    Table<Dictionary<std::string, Dictionary<std::string, std::vector<Ref<AttributeGroup>>>>> attributeGroupSets;
    Table<Dictionary<std::string, Ref<AttributeView>>> attributes;
    Table<Dictionary<int, Ref<Building>>> buildings;
    Table<Dictionary<int, Ref<ClanChest>>> clanChests;
    Table<Dictionary<int, Ref<ClanChestGroup>>> clanChestGroups;
    Table<Dictionary<int, Ref<Competition>>> competitions;
    Table<Dictionary<int, Ref<Energy>>> energy;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentAttribute1DCurveItem>>>> equipmentAttribute1dCurves;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentAttribute2DCurve>>>> equipmentAttribute2dCurves;
    Table<Dictionary<std::string, Ref<EquipmentAttributePool>>> equipmentAttributePools;
    Table<Dictionary<std::string, Dictionary<std::string, Ref<EquipmentAttributeClusterItem>>>>
        equipmentAttributeClusters;
    Table<Dictionary<int64_t, Dictionary<std::string, Ref<EquipmentProduct>>>> equipmentProducts;
    Table<Dictionary<std::string, Dictionary<int, std::vector<Ref<EquipmentSellValue1DCurve>>>>>
        equipmentSellValue1dCurves;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentSellValue2DCurve>>>> equipmentSellValue2dCurves;
    Table<Dictionary<std::string, Dictionary<std::string, Ref<EquipmentSlotItemView>>>> equipmentSlotGroups;
    Table<Dictionary<std::string, std::vector<Ref<EquipEligibilityGroupItem>>>> equipEligibilityGroups;
    Table<Dictionary<std::string, Ref<PelloryEquipmentStyle>>> equipmentStyles;
    Table<Dictionary<std::string, Dictionary<int, std::vector<Ref<EquipmentUpgradeCost1DCurve>>>>>
        equipmentUpgradeCost1dCurves;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentUpgradeCost2DCurve>>>> equipmentUpgradeCost2dCurves;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentUpgradeTrackItem>>>> equipmentUpgradeTracks;
    Table<Dictionary<int64_t, Ref<Equipment>>> equipment;
    Table<Dictionary<std::string, Dictionary<int, Ref<EquipmentXPCurveItem>>>> equipmentXpCurves;
    Table<Dictionary<int, Ref<GroupPermission>>> groupPermissions;
    Table<Dictionary<int, Ref<GroupRole>>> groupRoles;
    Table<Dictionary<int, Ref<HeroAbility>>> heroAbilities;
    Table<Dictionary<std::string, std::vector<Ref<HeroHealCost>>>> heroHealCosts;
    Table<Dictionary<int, Ref<HeroLevelCurve>>> heroLevelCurves;
    Table<Dictionary<int, Dictionary<std::string, Ref<HeroLevelStat>>>> heroLevelStats;
    Table<Dictionary<int, Dictionary<int, Ref<HeroRank>>>> heroRanks;
    Table<Dictionary<int, Dictionary<int, std::vector<Ref<HeroTierSkill>>>>> heroTierSkills;
    Table<Dictionary<int, Dictionary<int, Ref<HeroTier>>>> heroTiers;
    Table<Dictionary<int, Ref<Hero>>> heroes;
    Table<Dictionary<std::string, std::vector<Ref<IapSubscriptionAttribute>>>> iapSubscriptionAttributes;
    Table<Dictionary<int, Dictionary<int, Ref<InteriorMapping>>>> interiorMappings;
    Table<Dictionary<int, Dictionary<int, Dictionary<std::string, Ref<InteriorMapping>>>>> interiorMappingsV2;
    Table<Dictionary<int, std::vector<Ref<InteriorTag>>>> interiorTags;
    Table<Dictionary<int, Ref<InventoryCategory>>> inventoryCategories;
    Table<Dictionary<int, Ref<CounterUnit>>> items;
    Table<Dictionary<int, Ref<LandDetail>>> landDetails;
    Table<Dictionary<int, Ref<LandEquipmentSlotGroup>>> landEquipmentSlotGroups;
    Table<Dictionary<int, Ref<Lobby>>> lobbies;
    Table<Dictionary<int, Dictionary<std::string, Ref<PveHeroStat>>>> pveHeroStats;
    Table<Dictionary<int, Ref<PveHero>>> pveHeroes;
    Table<Dictionary<int, Ref<WorldPve>>> pves;
    Table<std::vector<Ref<RequirementCategory>>> requirementCategories;
    Table<Dictionary<int, Ref<Requirement>>> requirements;
    Table<Dictionary<int, Ref<ResourceInfo>>> resourceInfos;
    Table<Dictionary<int, Ref<ResourceNode>>> resourceNodes;
    Table<Dictionary<int, Dictionary<int, Ref<RewardDeepLink>>>> rewardDeepLinks;
    Table<Dictionary<int, std::vector<Ref<RewardProxy>>>> rewardProxies;
    Table<Dictionary<std::string, std::vector<Ref<SkillAttribute>>>> skillAttributes;
    Table<Dictionary<std::string, std::vector<Ref<SkillEncounterAttribute>>>> skillEncounterAttributes;
    Table<Dictionary<std::string, Dictionary<int, Ref<SkillLevel>>>> skillLevels;
    Table<Dictionary<std::string, Ref<Skill>>> skills;
    Table<Dictionary<int, Ref<StoryQuest>>> storyQuests;
    Table<Dictionary<int, Ref<StoryQuestStage>>> storyQuestStages;
    Table<StringsTechTree> strings;
    Table<Dictionary<std::string, Ref<Tag>>> tags;
    Table<Dictionary<int, Ref<StoreDisplayTab>>> storeDisplayTabs;
    Table<Dictionary<int, Dictionary<int, Ref<TutorialStage>>>> tutorials;
    Table<std::vector<Ref<Unfolding>>> unfoldings;
    Table<Dictionary<int, Ref<StoryQuestTab>>> storyQuestTabs;
    Table<Dictionary<std::string, Ref<ActionRecord>>> actionRecords;
    Table<Dictionary<int, Ref<CheckInRewardTrack>>> checkinRewardTracks;
    Table<Dictionary<int, Ref<RewardDump>>> rewardDumps;

    /// Every table is absent but `strings`, which is empty.
    TechTree();
    ~TechTree() override;

    /// Gives every absent table an empty one. Throws `DataError`, with nothing changed, when the
    /// tables were laid out for another build.
    void Validate();

    /// Lists the buildings.
    std::string ToString() const override;
};

} // namespace Pellory
