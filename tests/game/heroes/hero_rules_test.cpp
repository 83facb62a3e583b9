/*
 * Tests the rules that turn received tables and user data into a hero's attributes, stats, rank,
 * healing need, march state and prerequisites. A test sends tables, config or user heroes through
 * the fixture's Receive functions, and then asks the static services, which read the shared
 * stores. Order matters: derived attributes are kept per source and follow both the tables and the
 * hero, so a later message must replace or empty what an earlier one left. Errors that a test
 * expects have to be taken from the log, since a leftover error fails the test.
 */
#include "game/common/attributes/attribute_store.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "runtime/fields.h"
#include "tests/game/heroes/hero_fixture.h"

namespace Pellory {
namespace {

using enum AttributeSourceType;
using testing::ElementsAre;
using testing::HasSubstr;

// Reads what one source of one hero contributes, not the user's total. This lets a test tell apart
// the same attribute granted by a tier, a relic or a skill.
AttributeValues AttributesFromSource(AttributeSourceType type, int heroType) {
    return AttributeStore::Instance().UserAttributes().Get({type, heroType});
}

TEST_F(HeroTest, StatsAddTheTierTheLevelAndOnlyTheHerosOwnSkills) {
    Receive(Having(mabel, {{"hero_rank", 2}, {"level", 2}}));
    // Wits are 12 from the tier, 12 from the level and 10 from the skill. In the total, tier and
    // level count for five stats (60 + 60), but the skill raises wits alone, which gives 130. The
    // shallow form of the hero must reach the same sum.
    EXPECT_EQ(UserHeroExtension::GetWits(StoredHero(mabel)), 12 + 12 + 10);
    EXPECT_EQ(UserHeroExtension::GetTotalInfluenceStat(StoredHero(mabel)), 60 + 5 * 12 + 10);
    EXPECT_EQ(
        UserHeroShallowExtension::GetTotalInfluenceStat(*UserHeroExtension::GetUserHeroShallow(StoredHero(mabel))),
        130);

    // Otto's wits are read before and after Mabel's rank changes, because her skills must not leak
    // into another hero's stats.
    const int ottosWits = UserHeroStats::GetStat(otto, "wits", /*tier=*/1, /*level=*/1);
    const HeroStatValues statsBefore = UserHeroExtension::GetAllStats(StoredHero(mabel));
    Receive(Having(mabel, {{"hero_rank", 3}, {"level", 2}}));
    EXPECT_EQ(UserHeroStats::GetStat(otto, "wits", /*tier=*/1, /*level=*/1), ottosWits);
    // Rank 3 adds 5 wits over rank 2 and leaves luck alone. With hideZeroDiff, the unchanged stat
    // gives an empty text and not "0".
    const auto texts = AbstractHeroStats::FormatStats(statsBefore, UserHeroExtension::GetAllStats(StoredHero(mabel)),
                                                      /*maxed=*/false, /*hideZeroDiff=*/true);
    EXPECT_EQ(texts.At("wits").At(StatDisplayType::DELTA), "5");
    EXPECT_EQ(texts.At("luck").At(StatDisplayType::DELTA), "");
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_GLOBAL_HERO_ABILITY, mabel).Get("status"), 25);
}

TEST_F(HeroTest, FilledRelicsAddUpButUnlocksKeepTheGreatest) {
    // Computes from the arguments alone, with slots 1 and 3 filled, so it can be called before and
    // after the tables change without a new message about the hero.
    const auto carryBonus = [] {
        return HeroService::DetermineHeroAttributes(mabel, /*heroTier=*/1, /*heroRank=*/1, /*heroLevel=*/1,
                                                    /*relicsFilled=*/0b101, /*includeAbilities=*/false)
            .Get("carry_bonus");
    };
    EXPECT_EQ(carryBonus(), 0);
    // Slot 2 carries the conspicuous value 100 but is not in the mask 0b101, so it would show up
    // in the sum if empty slots counted.
    ReceiveTables(R"({"hero_tiers": {"1": {"1": {"hero_type": 1, "hero_tier": 1, "active": true, "relic_slots": {
        "1": {"relic_attributes": {"carry_bonus": {"value": 5}, "rally_unlock": {"value": 5}, "unheard_of": {"value": 1}}},
        "2": {"relic_attributes": {"carry_bonus": {"value": 100}}},
        "3": {"relic_attributes": {"carry_bonus": {"value": 7}, "rally_unlock": {"value": 7}}}}}}}})");
    Receive(Having(mabel, {{"relics_filled", 0b101}}));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("missing from techtree: unheard_of")));
    // The carry bonus is a sum, 5 + 7 = 12, while the unlock takes the greater of 5 and 7. The
    // unknown attribute is reported and left out, and does not cost the others in its slot. The
    // wits do not come from the relics.
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_HERO, mabel),
              (AttributeValues{{"wits_addition", 5}, {"carry_bonus", 12}, {"rally_unlock", 7}}));
    EXPECT_EQ(carryBonus(), 12);

    // Only the hero's health changes, and it has no influence on attributes. So the client must not compute the
    // attributes again. If it did, it would log the error about the unknown attribute "unheard_of" again, and the test
    // would fail.
    Receive(Having(mabel, {{"relics_filled", 0b101}, {"health", 1}}));
}

TEST_F(HeroTest, GrantsFollowTheTablesAndLeaveWithTheHero) {
    Receive(Having(mabel));
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_GLOBAL_HERO, mabel).Get("status"), 10);
    // New tables alone must refresh the grant from 10 to 35, with no new message about Mabel.
    ReceiveTables(R"({"hero_tiers": {"1": {"1": {"hero_type": 1, "hero_tier": 1, "active": true,
        "attribute_curves": {"status": {"attribute": "status", "addition": 35, "is_global": true}}}}}})");
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_GLOBAL_HERO, mabel).Get("status"), 35);
    // A null entry removes the hero from the store, and the attributes filed under that hero must
    // go too.
    Receive(R"({"user_heroes": {"1": null}})");
    EXPECT_TRUE(AttributesFromSource(SOURCE_TYPE_GLOBAL_HERO, mabel).IsEmpty());
}

TEST_F(HeroTest, ABrokenSkillIsSkippedAndALostOneEmptiesItsSource) {
    // Three skills of tier 1, each in a different state: the first has no levels, the second loses
    // its attributes to the null, and the third is sound. The two errors come in the order of the
    // list, and the third skill must still be applied after them.
    ReceiveTables(R"({
        "skills": {"no_levels": {"skill_id": "no_levels", "active": true}},
        "hero_tier_skills": {"1": {"1": [{"skill_id": "no_levels", "active": true},
                                         {"skill_id": "strong_back", "active": true},
                                         {"skill_id": "quick_step", "active": true}]}},
        "skill_attributes": {"strong_back": null, "quick_step": [{"attribute_name": "wits_addition",
            "affected_hero_scope": "acting", "attribute_amount_curve_id": 111, "source": 2002}]}})");
    Receive(Having(mabel));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("SkillLevels for no_levels do not exist"),
                                              HasSubstr("Skill strong_back has no attributes!")));
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_DEFENDER_SLOT_SUPPORT_HERO_SKILL, mabel).Get("wits_addition"), 5);
    EXPECT_EQ(AttributesFromSource(SOURCE_TYPE_GLOBAL_HERO, mabel).Get("status"), 10);

    // These tables list the skill for tier 1. After the move to tier 2 its source must become
    // empty, or Mabel would keep a bonus that she no longer has.
    Receive(Having(mabel, {{"hero_tier", 2}}));
    EXPECT_TRUE(AttributesFromSource(SOURCE_TYPE_DEFENDER_SLOT_SUPPORT_HERO_SKILL, mabel).IsEmpty());
}

TEST(HeroAttributeUtilsTest, EachFlagAddsItsOwnSources) {
    // Each mark in the expected strings stands for the source at the same position here, so new
    // sources belong at the end. Types are paired with ids 7 and 8 to show whether a filter looks
    // at the id as well as the type.
    const AttributeSourceKey sources[]{{SOURCE_TYPE_HERO, 7},           {SOURCE_TYPE_HERO, 8},
                                       {SOURCE_TYPE_GLOBAL_HERO, 7},    {SOURCE_TYPE_GLOBAL_HERO, 8},
                                       {SOURCE_TYPE_SIMPLE, 1},         {SOURCE_TYPE_EQUIPMENT_HERO, 7},
                                       {SOURCE_TYPE_EQUIPMENT_HERO, 8}, {SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL, 1},
                                       {SOURCE_TYPE_EQUIPMENT_LAND, 7}, {SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL, 8}};
    const auto includedSources = [&](const AttributeSourceFilter& filter) {
        std::string marks;
        for (const auto& [type, id] : sources)
            marks += filter(type, id) ? 'x' : '-';
        return marks;
    };
    EXPECT_EQ(includedSources(HeroAttributeUtils::GetAttributeSourceFilterFn(7, /*includeEquipmentSources=*/false,
                                                                             /*includeNonHeroSources=*/false)),
              "x-x-------");
    // The equipment flag adds hero 7's own equipment and the global land equipment, whose id 1 is
    // no hero type. EQUIPMENT_LAND stays out although its id happens to be 7.
    EXPECT_EQ(includedSources(HeroAttributeUtils::GetAttributeSourceFilterFn(7, /*includeEquipmentSources=*/true,
                                                                             /*includeNonHeroSources=*/false)),
              "x-x--x-x--");
    // Naming 8 as a further hero lets in that hero's support skill, but not the attributes under
    // SOURCE_TYPE_HERO, which remain those of hero 7.
    EXPECT_EQ(includedSources(HeroAttributeUtils::GetAttributeSourceFilterFn(7, /*includeEquipmentSources=*/false,
                                                                             /*includeNonHeroSources=*/true, {8})),
              "x-xxx----x");
    // Without flags, the variant for several heroes includes equipment and non-hero sources.
    EXPECT_EQ(includedSources(HeroAttributeUtils::GetAttributeSourceFilterFnMany({7, 8})), "xxxxxxxx--");
}

TEST_F(HeroTest, ASkillTakesTheNextActiveLevelAndARankUpImprovesTheNearest) {
    // The level for rank 4 has no active flag and so counts as absent. Ranks 2 and 4 therefore
    // both move up to 7, and rank 9, which is past the last level, falls back to it.
    ReceiveTables(R"({"skills": {"gaps": {"skill_id": "gaps", "active": true}}, "skill_levels": {"gaps": {
        "1": {"skill_id": "gaps", "hero_rank": 1, "active": true}, "4": {"skill_id": "gaps", "hero_rank": 4},
        "7": {"skill_id": "gaps", "hero_rank": 7, "active": true}}}})");
    for (const auto [rank, expected] : {std::pair{0, 1}, {1, 1}, {2, 7}, {4, 7}, {9, 7}})
        EXPECT_EQ(SkillExtension::GetSkillLevel(*TechTreeStore::Tables().skills["gaps"], rank)->heroRank, expected)
            << rank;

    Receive(Having(mabel));
    // The skill to upgrade depends on the hero's rank: at rank 1 it is one skill, and at rank 3
    // the next improvement belongs to another.
    EXPECT_EQ(UserHeroExtension::GetSkillLevelToUpgrade(StoredHero(mabel))->skillId, "eye_for_colour");
    Receive(Having(mabel, {{"hero_rank", 3}}));
    EXPECT_EQ(UserHeroExtension::GetSkillLevelToUpgrade(StoredHero(mabel))->skillId, "warm_welcome");
}

TEST_F(HeroTest, ARankNeedsItsShardsAndItsTier) {
    // Leaving rank 1 takes 30 shards. Leaving rank 2 takes 70 and also tier 2, so the same 70
    // shards fail at tier 1. Rank 3 is the last, and no number of shards helps there.
    const struct {
        int tier, rank, shards;
        bool canRankUp;
    } cases[]{{1, 1, 29, false}, {1, 1, 30, true}, {1, 2, 70, false}, {2, 2, 70, true}, {2, 3, 999, false}};
    for (const auto& each : cases) {
        Receive(Having(mabel, {{"hero_tier", each.tier}, {"hero_rank", each.rank}, {"shards", each.shards}}));
        EXPECT_EQ(HeroService::GetRankCapableHeroType().has_value(), each.canRankUp) << each.rank << ' ' << each.shards;
    }
    // This relies on the last case above, which left Mabel at rank 3.
    EXPECT_TRUE(UserHeroExtension::AtMaxRank(StoredHero(mabel)));
    EXPECT_EQ(HeroService::GetRankRangeForShards(mabel, 10).upperId, 2);
    // Reaching the last threshold exactly gives the empty range, as there is no rank above it.
    EXPECT_EQ(HeroService::GetRankRangeForShards(mabel, 70), HeroService::HeroRankRange::Empty());
}

TEST_F(HeroTest, TheRarestAndThenTheWeakestPostedHeroNeedsHealingMost) {
    ReceiveConfig(R"({"hero_health_ratio_to_treat_as_stressed": 0.5})");
    Receive(Having(mabel, {{"health", 100}}));
    // Wren is nearly out of health but has no post, and so must not count.
    Receive(Having(wren, {{"health", 1}, {"post_id", nullptr}}));
    EXPECT_FALSE(HeroService::GetUserHeroNeedingHealing().mostUrgent);
    Receive(Having(mabel, {{"health", 40}}));
    // Mabel and Otto are now both under half their health, and Otto's 10 is more urgent than
    // Mabel's 40.
    Receive(Having(otto, {{"health", 10}}));
    EXPECT_EQ(HeroService::GetUserHeroNeedingHealing().mostUrgent->heroType, otto);
    Receive(Having(juniper, {{"health", 60}, {"location_type", 220}, {"location_id", 1}}));
    EXPECT_EQ(HeroService::GetUserHeroNeedingHealing().mostUrgent->heroType, otto) << "Juniper is away";
    // Having fills in the fields that are not named, so this message also brings Juniper home.
    // Juniper then comes before Otto despite the higher health, because rarity is compared first.
    // The count of 3 leaves out Wren.
    Receive(Having(juniper, {{"health", 60}}));
    const auto [hero, count] = HeroService::GetUserHeroNeedingHealing();
    EXPECT_EQ(hero->heroType, juniper);
    EXPECT_EQ(count, 3);
}

TEST_F(HeroTest, AHeroInALobbyCanBeMovedOn) {
    using enum UserHeroExtension::MarchSelectionPriority;
    Receive(Having(mabel, {{"location_type", 220}, {"location_id", 9}}));
    // The hero's location points at march 9, which the client has not received yet. Without it the
    // position is unknown, so the hero cannot be sent.
    EXPECT_EQ(UserHeroExtension::MarchPriority(StoredHero(mabel), {3, 4}), CANNOT_SEND);
    EXPECT_FALSE(UserHeroExtension::CanSendOrMoveHero(mabel));

    // The march key contains a parenthesis followed by a quote, which would end a plain raw
    // string. Hence the json delimiter.
    Receive(R"json({"world_state": {"marches": {"(220, 9)": {"object_type": 220, "object_id": 9, "owner_user_id": 1,
        "destination_x": 3, "destination_y": 4, "speed": 1, "stationing_model_type": 1, "stationing_object_type": 104,
        "stationing_object_id": 5}}}})json");
    EXPECT_EQ(UserHeroExtension::MarchPriority(StoredHero(mabel), {3, 4}), IDLING_AT_TARGET_SITE);
    EXPECT_EQ(UserHeroExtension::MarchPriority(StoredHero(mabel), {4, 4}), IDLING);
    // The next march starts where the last one ended, at its destination (3, 4), and not at the
    // hero's home.
    EXPECT_EQ(UserHeroExtension::GetStartOfNextMarch(StoredHero(mabel)), Vector3(3, 4, 0));
    EXPECT_TRUE(UserHeroExtension::CanSendOrMoveHero(mabel));
}

TEST_F(HeroTest, RoomsAndFurnitureFollowAHeroWhoMoves) {
    ReceiveGameState(R"({"user_lands": {"11": {"land_id": 11, "building_id": 11, "building_level": 1},
                                        "12": {"land_id": 12, "building_id": 12, "building_level": 1}}})");
    // The second pass is the real move: land 11 must be free again and the furniture must now
    // belong to land 12. A stale link would leave two lands taken or the equipment behind.
    for (const auto [post, vacated] : {std::pair{11, 12}, {12, 11}}) {
        Receive(Having(mabel, {{"post_id", post}}));
        EXPECT_THAT(CityService::EmptyPostableUserLands(), ElementsAre(CityStore::Instance().userLands.At(vacated)));
        EXPECT_EQ(EquipmentService::GetLandIdForEquipmentEntity(EntityType::Hero, mabel), post);
    }
    EXPECT_EQ(EquipmentUtils::GetEntityName(EntityType::Hero, mabel), "Mabel");
}

TEST_F(HeroTest, AHeroThatTheTablesLackIsHeldButNeverOffered) {
    constexpr int stranger = 99;
    // The hero is stored although no table describes type 99. The queries below must then fall
    // back to a neutral answer: an empty list, -1, 0, false or no costs.
    Receive(Having(stranger));
    EXPECT_TRUE(HeroStoreUtils::GetHiredHeroes().IsEmpty());
    EXPECT_EQ(HeroService::GetPostedHeroTypeWithMostInfluence(), -1);
    EXPECT_EQ(UserHeroExtension::GetHealthPercentage(StoredHero(stranger)), 0);
    EXPECT_FALSE(UserHeroExtension::CanTierUp(StoredHero(stranger)));
    EXPECT_FALSE(RewardService::GetRewardTypeDetailFactory(RewardType::HERO_GRANT).ShouldDisplayReward(stranger));
    EXPECT_TRUE(UserHeroExtension::GetHeroHealCosts(StoredHero(stranger), 10).empty());
    // A preview can still be made, and starts at level 1.
    EXPECT_EQ(UserHeroExtension::CreatePreviewUserHero(stranger)->level, 1);
    // Just two of the calls above report the gap, once each; the others must stay quiet.
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("Missing Hero: 99"), HasSubstr("Missing Hero Rank or Tier: 99")));
}

TEST_F(HeroTest, UnmetRulesNameTheHeroAndLeadToIt) {
    // Mabel is hired but has no room, which matters for the health rule below, and is 5 shards
    // into the current rank.
    Receive(Having(mabel, {{"shards", 25}, {"rank_shards_start", 20}, {"post_id", nullptr}}));
    // The same leaf, a hero type and the operand 2, means something else in each group. Otto is
    // not hired and so has the value 0. A health rule gives -1 for Mabel, who has not moved in,
    // which keeps that state apart from a health of 0. A rank is named after the skill that it
    // improves.
    const struct {
        const char* group;
        int heroType;
        const char* name;
        int value;
        const char* action;
    } cases[]{
        {"hero_levels", mabel, "Lv 2 Mabel", 1, R"(["Heroes/RazezeDetailListDialog","dialog",1,2])"},
        {"hero_levels", otto, "Lv 2 Otto", 0, R"(["Heroes/RazezeDetailDialog","dialog",2])"},
        {"hero_ranks", mabel, "Lv 2 Eye for Colour for Mabel", 1, R"(["Heroes/RazezeDetailListDialog","dialog",1,0])"},
        {"hero_tiers", otto, "Tier 2 Otto", 0, R"(["Heroes/RazezeDetailListDialog","dialog",2])"},
        {"assigned_hero_health", mabel, "Mabel Moved In and Has 2 Health", -1,
         R"(["Heroes/RazezeHealDialog","dialog",1])"},
    };
    for (const auto& each : cases) {
        BasicPrerequisite leaf;
        leaf.prerequisiteId = each.heroType;
        leaf.operand = 2;
        EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteName(leaf, each.group), each.name);
        EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteValue(leaf, each.group), each.value) << each.name;
        EXPECT_EQ(ToJson(BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(leaf, each.group)), each.action);
    }

    const IRewardDetailFactory& shards = RewardService::GetRewardTypeDetailFactory(RewardType::HERO_SHARD);
    EXPECT_EQ(shards.GetDetail(mabel).value().name, "Mabel Pops");
    // Shards are counted from the start of the current rank: 25 - 20 = 5.
    EXPECT_EQ(shards.GetOwnedAmount(mabel, 3), 5);
}

} // namespace
} // namespace Pellory
