#include "game/core/tables/tech_tree_table.h"

#include "foundation/localization/localized_string.h"
#include "game/common/records/unfolding.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/table_codec.h"
#include "game/core/tables/tech_tree_merge.h"
#include "game/core/tables/tech_tree_update.h"
#include "net/response_hook.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

template <class K, class V>
int CountOf(const Dictionary<K, V>& table) {
    return table.Count();
}

template <class T>
int CountOf(const std::vector<T>& table) {
    return static_cast<int>(table.size());
}

int CountOf(const StringsTechTree& table) {
    return table.generic.Count();
}

/// What a table's view looks at: as a rule, the table itself.
template <class Content>
std::shared_ptr<const Content> Viewed(const std::shared_ptr<Content>& table) {
    return table;
}

auto Viewed(const std::shared_ptr<StringsTechTree>& table) {
    return std::shared_ptr<const Dictionary<std::string, std::string>>(table, &table->generic);
}

auto Viewed(const std::shared_ptr<std::vector<Ref<Unfolding>>>& table) {
    const auto byKey = std::make_shared<Dictionary<std::string, std::vector<Ref<Unfolding>>>>();
    for (const Ref<Unfolding>& unfolding : *table) {
        if (unfolding)
            (*byKey)[unfolding->key].push_back(unfolding);
    }
    return byKey;
}

template <class Content>
std::shared_ptr<Content> ParseTable(std::string_view text, ReadContext& context) {
    JsonReader reader(text, context.Path());
    if (!reader.IsAtContainer() && Json::Parse(text, context.Path()).IsNull())
        return nullptr;
    const auto table = std::make_shared<Content>();
    TableCodec<Content>::Read(reader, *table, context);
    reader.ExpectEnd();
    return table;
}

/// A table of an answer. Reading one never throws, since the hook would then not hear that it is missing.
template <class Content>
struct ReceivedTable {
    std::shared_ptr<Content> content;
    std::optional<std::string> error;

    static void Describe(Fields<ReceivedTable>& fields) { fields.ReadWith(&Read); }

    static void Read(const Value& data, ReceivedTable& target, ReadContext& context) {
        try {
            // By way of text, so that answers and the cache share one reader.
            target.content = ParseTable<Content>(Json::Write(data), context);
        } catch (const std::exception& failure) {
            target.error = failure.what();
        }
    }
};

} // namespace

class TechTreeTable::Access {
public:
    virtual ~Access() = default;

    /// Nothing for an absent table.
    virtual std::optional<int> Count(const TechTree& tables) const = 0;
    virtual void Create(TechTree& tables) const = 0;
    virtual void Read(std::string_view text, TechTree& tables, ReadContext& context) const = 0;
    virtual Value Write(const TechTree& tables) const = 0;
    virtual void MakeView(const TechTree& tables, AccessibleTechTree& views, std::string code,
                          std::string name) const = 0;
    virtual ResponseHookCallback MakeHook(const Object& owner, TechTreeUpdate& update, std::string name) const = 0;
    virtual void Merge(TechTree& current, const TechTree& update, MergeRule rule) const = 0;
};

template <class Content, class View>
class TechTreeTable::TypedAccess final : public Access {
public:
    TypedAccess(std::shared_ptr<Content> TechTree::* table, View AccessibleTechTree::* view)
        : table(table), view(view) {}

    std::optional<int> Count(const TechTree& tables) const override {
        return tables.*table ? std::optional(CountOf(*(tables.*table))) : std::nullopt;
    }

    void Create(TechTree& tables) const override { tables.*table = std::make_shared<Content>(); }

    void Read(std::string_view text, TechTree& tables, ReadContext& context) const override {
        tables.*table = ParseTable<Content>(text, context);
    }

    Value Write(const TechTree& tables) const override {
        WriteContext context;
        return tables.*table ? TableCodec<Content>::Write(*(tables.*table), context) : Value();
    }

    void MakeView(const TechTree& tables, AccessibleTechTree& views, std::string code,
                  std::string name) const override {
        if constexpr (std::is_same_v<View, AccessibleStringsTechTree>)
            (views.*view).generic = {Viewed(tables.*table), std::move(code), std::move(name)};
        else
            views.*view = {Viewed(tables.*table), std::move(code), std::move(name)};
    }

    ResponseHookCallback MakeHook(const Object& owner, TechTreeUpdate& update, std::string name) const override {
        return {&owner, [&update, table = table, name](const ReceivedTable<Content>& received) {
                    (*update.tables).*table = received.content;
                    update.NoteOutcome(name, received.error);
                }};
    }

    void Merge(TechTree& current, const TechTree& update, MergeRule rule) const override {
        if constexpr (requires { TechTreeMerge::MergeDict(*(current.*table), *(update.*table), false); }) {
            if (rule == MergeRule::OneLevel)
                return TechTreeMerge::MergeDict(*(current.*table), *(update.*table), false);
        }
        TechTreeMerge::Merge(*(current.*table), *(update.*table), rule == MergeRule::RemoveNullOrEmpty);
    }

private:
    std::shared_ptr<Content> TechTree::* table;
    View AccessibleTechTree::* view;
};

template <class Content, class View>
TechTreeTable::TechTreeTable(const char* name, const char* key, const char* code, const char* displayName,
                             std::shared_ptr<Content> TechTree::* table, View AccessibleTechTree::* view,
                             MergeRule rule)
    : name(name), key(key), code(code), displayName(displayName), mergeRule(rule),
      access(static_cast<const Access*>(new TypedAccess<Content, View>(table, view))) {}

bool TechTreeTable::IsPresent(const TechTree& tables) const {
    return access->Count(tables).has_value();
}

int TechTreeTable::Count(const TechTree& tables) const {
    return access->Count(tables).value_or(0);
}

void TechTreeTable::CreateIfAbsent(TechTree& tables) const {
    if (!IsPresent(tables))
        access->Create(tables);
}

void TechTreeTable::ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const {
    access->Read(text, tables, context);
}

std::string TechTreeTable::WriteJson(const TechTree& tables) const {
    return Json::Write(access->Write(tables));
}

void TechTreeTable::MakeView(const TechTree& tables, AccessibleTechTree& views) const {
    if (!IsPresent(tables))
        throw InvalidOperationError("The table " + name + " is absent: validate the tables first");
    access->MakeView(tables, views, code, LocalizedString(displayName));
}

ResponseHookCallback TechTreeTable::MakeHook(const Object& owner, TechTreeUpdate& update) const {
    return access->MakeHook(owner, update, name);
}

void TechTreeTable::Merge(TechTree& current, const TechTree& update) const {
    if (key.empty() || !IsPresent(update))
        return;
    CreateIfAbsent(current);
    access->Merge(current, update, mergeRule);
}

// Names each member once, so that a table cannot be paired with another's view or cache file.
#define TABLE(member, key, code, displayName, ...)                                                                     \
    TechTreeTable(#member, key, code, displayName, &TechTree::member,                                                  \
                  &AccessibleTechTree::member __VA_OPT__(, ) __VA_ARGS__)

const std::vector<TechTreeTable>& TechTreeTable::All() {
    static const std::vector<TechTreeTable> tables{
        TABLE(attributeCurves, "attribute_curves", "attribute_curve", "Attribute Curve", MergeRule::RemoveNullOrEmpty),
        TABLE(attributeGroupSets, "attribute_group_sets", "attribute_group_sets", "Attribute Group Sets",
              MergeRule::OneLevel),
        TABLE(attributes, "attributes", "attributes", "Attributes"),
        TABLE(buildings, "buildings", "building", "Building"),
        TABLE(clanChests, "clan_chests", "clan_chests", "Clan Chests"),
        TABLE(clanChestGroups, "clan_chest_groups", "clan_chest_groups", "Clan Chest Groups"),
        TABLE(competitions, "competitions", "competitions", "Competition"),
        TABLE(energy, "energy", "energy", "Energy"),
        TABLE(equipmentAttribute1dCurves, "equipment_attribute_1d_curves", "equipment_attribute_1d_curves",
              "Equipment Attribute 1d Curves"),
        TABLE(equipmentAttribute2dCurves, "equipment_attribute_2d_curves", "equipment_attribute_2d_curves",
              "Equipment Attribute 2d Curves"),
        TABLE(equipmentAttributePools, "equipment_attribute_pools", "equipment_attribute_pools",
              "Equipment Attribute Pools"),
        TABLE(equipmentAttributeClusters, "equipment_attribute_clusters", "equipment_attribute_clusters",
              "Equipment Attribute Clusters"),
        TABLE(equipmentProducts, "equipment_products", "equipment_products", "Equipment Products"),
        TABLE(equipmentSellValue1dCurves, "equipment_sell_value_1d_curves", "equipment_sell_value_1d_curves",
              "Equipment Sell Value 1d Curves", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentSellValue2dCurves, "equipment_sell_value_2d_curves", "equipment_sell_value_2d_curves",
              "Equipment Sell Value 2d Curves"),
        TABLE(equipmentSlotGroups, "equipment_slot_groups", "equipment_slot_groups", "Equipment Slot Groups"),
        TABLE(equipEligibilityGroups, "equip_eligibility_groups", "equip_eligibility_groups",
              "Equip Eligibility Groups", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentStyles, "equipment_styles", "equipment_style", "Equipment Style"),
        TABLE(equipmentUpgradeCost1dCurves, "equipment_upgrade_cost_1d_curves", "equipment_upgrade_cost_1d_curves",
              "Equipment Upgrade Costs", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentUpgradeCost2dCurves, "equipment_upgrade_cost_2d_curves", "equipment_upgrade_cost_2d_curves",
              "Equipment Upgrade Costs"),
        TABLE(equipmentUpgradeTracks, "equipment_upgrade_tracks", "equipment_upgrade_tracks",
              "Equipment Upgrade Tracks"),
        TABLE(equipment, "equipment", "equipment", "Equipment"),
        TABLE(equipmentXpCurves, "equipment_xp_curves", "equipment_xp_curves", "Equipment Xp Curves"),
        TABLE(groupPermissions, "group_permissions", "group_permissions", "Group Permissions"),
        TABLE(groupRoles, "group_roles", "group_roles", "Group Roles"),
        TABLE(heroAbilities, "hero_abilities", "hero_abilities", "Hero Abilities"),
        TABLE(heroHealCosts, "hero_heal_costs", "hero_heal_costs", "Hero Heal Costs", MergeRule::RemoveNullOrEmpty),
        TABLE(heroLevelCurves, "hero_level_curves", "hero_level_curve", "Razeze Level Curve"),
        TABLE(heroLevelStats, "hero_level_stats", "hero_level_stat", "Razeze Level Stat"),
        TABLE(heroRanks, "hero_ranks", "hero_rank", "Razeze Rank"),
        TABLE(heroTierSkills, "hero_tier_skills", "hero_tier_skills", "Hero Tier Skills", MergeRule::RemoveNullOrEmpty),
        TABLE(heroTiers, "hero_tiers", "hero_tier", "Razeze Tier"),
        TABLE(heroes, "hero", "hero", "Razezes"),
        TABLE(iapSubscriptionAttributes, "iap_subscription_attributes", "iap_subscription_attributes",
              "IAP Subscription Attributes"),
        TABLE(interiorMappings, "interior_mappings", "interior_mappings", "Interior Mapping"),
        TABLE(interiorMappingsV2, "interior_mappings_v2", "interior_mappings_v2", "Interior Mapping v2"),
        TABLE(interiorTags, "interior_tags", "interior_tags", "Interior Tags", MergeRule::RemoveNullOrEmpty),
        TABLE(inventoryCategories, "inventory_categories", "inventory_categories", "Inventory Categories"),
        TABLE(items, "items", "item", "Item"),
        TABLE(landDetails, "", "land_details", "Land Details"),
        TABLE(landEquipmentSlotGroups, "land_equipment_slot_groups", "land_equipment_slot_groups",
              "Land Equipment Slot Groups"),
        TABLE(lobbies, "lobbies", "lobbies", "Lobbies"),
        TABLE(pveHeroStats, "pve_hero_stats", "pve_hero_stat", "PVE Razeze Stat"),
        TABLE(pveHeroes, "pve_hero", "pve_hero", "PVE Razeze"),
        TABLE(pves, "pves", "pve", "City PvE"),
        TABLE(requirementCategories, "requirement_categories", "requirement_categories", "Requirement Categories"),
        TABLE(requirements, "requirements", "requirement", "Requirement"),
        TABLE(resourceInfos, "resource_infos", "resource_infos", "Resource Information"),
        TABLE(resourceNodes, "resource_nodes", "resource_node", "Resource Node"),
        TABLE(rewardDeepLinks, "reward_deep_links", "reward_deep_links", "Reward Deep Links"),
        TABLE(rewardProxies, "reward_proxies", "reward_proxies", "Reward Proxies"),
        TABLE(skillAttributes, "skill_attributes", "skill_attributes", "Skill Attributes",
              MergeRule::RemoveNullOrEmpty),
        TABLE(skillEncounterAttributes, "skill_encounter_attributes", "skill_encounter_attributes",
              "Skill Encounter Attributes"),
        TABLE(skillLevels, "skill_levels", "skill_levels", "SkillLevels"),
        TABLE(skills, "skills", "skills", "Skills"),
        TABLE(storyQuests, "story_quests", "story_quests", "Story Quests"),
        TABLE(storyQuestStages, "story_quest_stages", "story_quest_stages", "Story Quest Stages"),
        TABLE(strings, "strings", "generic_strings", "General Strings"),
        TABLE(tags, "tags", "tags", "Tags"),
        TABLE(storeDisplayTabs, "store_display_tabs", "store_display_tabs", "Store Display Tabs"),
        TABLE(tutorials, "tutorials", "tutorials", "Tutorials"),
        TABLE(unfoldings, "unfoldings", "unfoldings", "Unfoldings"),
        TABLE(storyQuestTabs, "story_quest_tabs", "story_quest_tabs", "Story Quest Tabs"),
        TABLE(actionRecords, "action_records", "action_records", "Action Records"),
        TABLE(checkinRewardTracks, "checkin_reward_tracks", "checkin_reward_tracks", "Checkin Reward Tracks"),
        TABLE(rewardDumps, "reward_dumps", "reward_dumps", "Reward Dumps"),
    };
    return tables;
}

#undef TABLE

} // namespace Pellory
