/*
 * Most tests parse the same battle report and question it through two sets of static functions,
 * one for the whole encounter and one for a single hero. From participants, turns, contributions
 * and loot these work out sides, sums, reward tiers and the context in which a skill counts. The
 * report has gaps and dangling ids on purpose, so many of the expected values are fallbacks. The
 * first test instead sends batches of reports to the store and checks which copies it keeps.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/skill.h"
#include "game/reports/model/encounter_hero_extensions.h"
#include "game/reports/model/encounter_model_extensions.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/game/harness/writable.h"

namespace Pellory {
namespace {

using Facts = EncounterModelExtensions;
using HeroFacts = EncounterHeroExtensions;
using enum EncounterParticipantSide;

/// The player has joined user 2 in a fight against a rival. The report refers to hero 99 and participant 77, but
/// doesn't contain them.
constexpr const char* jointFight = R"({
    "instance_id": 7, "attacker_id": 2, "defender_type": 1, "defender_id": 1, "defender_group_id": 50,
    "site_type": 101, "conflict_type": 1, "attacker_victory": true, "result": 2,
    "encounter_participants": {
      "10": {"id": 10, "owner_id": 2, "side": 0, "encounter_heroes": {
        "1": {"id": 1, "participant_id": 10, "hero_type": 555, "hero_tier": 1, "hero_health": 50}}},
      "11": {"id": 11, "owner_id": 1, "side": 0, "encounter_heroes": {
        "2": {"id": 2, "participant_id": 11, "hero_type": 1, "hero_tier": 1, "hero_level": 1, "hero_health": 40,
              "hero_stats": {"max_health": {"value": 45}, "damage": {"value": 5}}}}},
      "20": {"id": 20, "owner_type": 1, "owner_id": 1, "side": 1, "encounter_heroes": {
        "3": {"id": 3, "participant_id": 20, "hero_type": 101, "hero_level": 9, "hero_health": 60}}}},
    "encounter_turns": [
      {"acting_participant_id": 10, "target_participant_id": 20, "acting_hero_stat": "wits", "target_hero_stat": "luck"},
      {"turn_index": 1, "acting_participant_id": 20}],
    "encounter_turn_heroes": {
      "0": {"10": [{"hero_id": 1, "hero_attack_rating": 100, "hero_health_loss": 5}, {"hero_id": 99}],
            "11": [{"hero_id": 2, "hero_attack_rating": 50, "hero_health_loss": 7}], "77": [{"hero_id": 1}]},
      "1": {"20": [{"hero_id": 3, "hero_attack_rating": 100, "hero_health_loss": 70}]}},
    "encounter_turn_contributions": {"0": {"11": {
      "SKILL": [{"hero_id": 2, "contribution_id": "eye_for_colour", "math_type": 1, "value": 0.25},
                {"hero_id": 2, "contribution_id": "strong_back"}, {"hero_id": 8, "contribution_id": "warm_welcome"}],
      "1": [{"hero_id": 2, "value": -0.5}]}}},
    "encounter_loot": [{"reward_type": 11, "amount": -3, "owner_id": 1}, {"reward_type": 2, "reward_id": 1, "owner_id": 1},
                       {"reward_type": 2, "owner_type": 1, "owner_id": 1}]})";

class BattleReportTest : public GameTest {
protected:
    // Heroes of all participants are found by their own id here, whichever side they fought on.
    Ref<EncounterHero> HeroOf(int id) const { return Facts::GetEncounterHeroes(*report).At(id); }

    // GoogleTest makes a new fixture for each test, so a test may change its report without
    // affecting the others. Participants 10 and 11 are the attackers and 20 is the defender.
    const Ref<EncounterReport> report = FromJson<Ref<EncounterReport>>(jointFight);
};

TEST_F(BattleReportTest, TheStoreKeepsTheFirstCopyOfABattleAndTheLatestOfTheRest) {
    RealmActivityReportStore& store = RealmActivityReportStore::Instance();
    Receive(R"({"encounter_reports": [{"instance_id": 1, "site_type": 101, "result": 2}],
                "resource_gatherings": {"0": {"instance_id": 4, "last_update_time": 10, "x": 1}},
                "reward_dumpings": {"0": {"instance_id": 5, "x": 1}, "1": {"instance_id": 6, "last_update_time": 1}, "2": {}}})");
    // The mark exists only on the stored copy. If the second batch replaced the report, the mark
    // would be lost.
    store.encounterReports[0]->viewed = true;
    Receive(R"({"encounter_reports": [{"instance_id": 2}, {"instance_id": 1, "site_type": 101, "result": 2}, null,
                                      {"instance_id": 3}, {"instance_id": 3}],
                "resource_gatherings": {"4": {"instance_id": 4, "last_update_time": 10, "x": 2}},
                "reward_dumpings": {"5": {"instance_id": 5, "last_update_time": 9, "x": 2},
                                    "6": {"instance_id": 6, "last_update_time": 2, "x": 2}}})");

    std::vector<int64_t> ids;
    for (const Ref<EncounterReport>& stored : store.encounterReports)
        ids.push_back(stored->instanceId);
    // New reports go in front of older ones in the order of their batch. The null entry and the
    // second copy of 3 are dropped, and 1 keeps its old entry.
    EXPECT_THAT(ids, testing::ElementsAre(2, 3, 1));
    EXPECT_TRUE(store.encounterReportsByInstanceId.At(1)->viewed);
    // Report 1 arrived twice but is counted once.
    EXPECT_EQ(store.totalCollabCount, 1);
    // Both copies have the time 10. A copy must be newer to replace the stored one, so x stays 1.
    EXPECT_EQ(store.resourceGatheringsByInstanceId.At(4)->x, 1);
    // The empty record of the first batch has no instance id and isn't stored.
    EXPECT_EQ(store.rewardDumpingsByInstanceId.Count(), 2);
    // The first copy of 5 came without a time, and the copy with time 9 doesn't replace it. For 6
    // the time rises from 1 to 2, so there the new copy wins.
    EXPECT_EQ(store.rewardDumpingsByInstanceId.At(5)->x, 1);
    EXPECT_EQ(store.rewardDumpingsByInstanceId.At(6)->x, 2);
}

TEST_F(BattleReportTest, ThePlayersSideIsThatOfTheirParticipant) {
    // The player owns participant 11 on the attacking side, and the attackers won. Participant 20
    // has the same owner id but another owner type, so the id alone doesn't decide.
    EXPECT_TRUE(Facts::IsPlayerVictorious(*report));
    // The main attacker is user 2. The defender's id is 1, but its type is not that of a user, so
    // it isn't the player either.
    EXPECT_FALSE(Facts::AmIMainAttacker(*report) || Facts::AmIMainDefender(*report));
    // In turn 0 participant 20 is the target, so the defending side takes its hero and stat from
    // the target's fields.
    EXPECT_EQ(Facts::GetMainHeroBySide(*report, 0, Defending)->id, 3);
    EXPECT_EQ(Facts::GetStatBySide(*report, 0, Defending), "luck");
    // Turn 1 names an acting participant but no target, which leaves the attackers without a main
    // hero.
    EXPECT_FALSE(Facts::GetMainHeroBySide(*report, 1, Attacking));
    // The third piece of loot has the player's id with another owner type, so two of the three
    // belong to the player.
    EXPECT_EQ(Facts::GetUserEncounterLoots(*report, playerId).size(), 2u);

    // Without a participant of their own the player falls back to the defending side, and the
    // attackers' victory becomes a defeat.
    report->encounterParticipants.Remove(11);
    EXPECT_EQ(Facts::GetYoursAndTheirsSides(*report).yours, Defending);
    EXPECT_FALSE(Facts::IsPlayerVictorious(*report));
}

TEST_F(BattleReportTest, TheSummaryAddsUpTheTurnsAndDecidesTheRewardTier) {
    const EncounterReportSummary first = Facts::GetEncounterReportSummary(*report, 0);
    // The ratings of heroes 1 and 2 add up to 100 + 50. Hero 99 and participant 77 aren't in the
    // report and add nothing.
    EXPECT_EQ(first.currentStatContributionBySide.At(Attacking), 150);
    // Participant 10 is the main attacker of this turn, so its loss of 5 counts and the loss of 7
    // by participant 11 doesn't.
    EXPECT_EQ(first.totalDamageTakenByMainParticipantsBySide.At(Attacking), 5);

    const EncounterReportSummary all = Facts::GetEncounterReportSummary(*report);
    // Without a turn index the summary covers the whole fight, and the current values are those of
    // the last turn, in which no attacker acted. The total still holds the 150 of turn 0.
    EXPECT_EQ(all.currentStatContributionBySide.At(Attacking), 0);
    EXPECT_EQ(all.totalStatContributionBySide.At(Attacking), 150);
    // Hero 3 starts with 60 and loses 70 in turn 1. The result isn't cut off at 0.
    EXPECT_EQ(all.heroHealthAfterTurnByHeroId.At(3).At(1), -10);
    EXPECT_EQ(all.heroMaxHealth.At(2), 45);

    // The tables have no reward tiers for this crew yet, and no loot has a tier, so the result is
    // 0.
    EXPECT_EQ(Facts::GetHighestTierAwarded(*report), 0);
    // The crew is found through the report's defender_group_id of 50. The score reaches 250 but
    // not 300, hence tier 1.
    ReceiveTables(R"({"pves": {"50": {"id": 50, "pve_reward_tiers": {
        "1": {"reward_tier": 1, "required_score": 250}, "2": {"reward_tier": 2, "required_score": 300}}}}})");
    EXPECT_EQ(Facts::GetHighestTierAwarded(*report), 1);
    // A tier on the loot outranks the lower one reached by score.
    Writable(*report->encounterLoot.back()).rewardTier = 3;
    EXPECT_EQ(Facts::GetHighestTierAwarded(*report), 3);
    report->defenderType = EncounterParticipantType::User;
    EXPECT_EQ(Facts::GetHighestTierAwarded(*report), 0) << "the defender's crew only has the same id";
}

TEST_F(BattleReportTest, HeroesAreShownByTheTablesOrByDefault) {
    EXPECT_EQ(HeroFacts::GetName(*HeroOf(3)), "Noisy Neighbour");
    // The report gives level 9 for this hero, but the level shown is 1.
    EXPECT_EQ(HeroFacts::GetDisplayLevel(*HeroOf(3)), 1);
    // The report has no stats for this hero, so its health of 60 serves as the maximum.
    EXPECT_EQ(HeroFacts::GetStat(*HeroOf(3), "max_health"), 60);
    // The report lists two stats for this hero and wits is not among them, so the value must come
    // from elsewhere.
    EXPECT_GT(HeroFacts::GetStat(*HeroOf(2), "wits"), 0);

    // No table entry exists for type 555. Each question must still get an answer: no name, a
    // default picture, the lowest rarity and a stat of 0.
    const EncounterHero& unknown = *HeroOf(1);
    EXPECT_FALSE(HeroFacts::GetName(unknown));
    EXPECT_EQ(HeroFacts::GetAvatarAsset(unknown), "Core/Razeze/Default/Razeze_Thumbnail_Default");
    EXPECT_EQ(HeroFacts::GetRarity(unknown), 1);
    EXPECT_EQ(HeroFacts::GetStat(unknown, "wits"), 0);
}

TEST_F(BattleReportTest, ASkillCountsWhenItContributedToTheStatThatWasUsed) {
    // The skill's share is a fraction of the base of 10: 10 * 0.25 = 2.5, which is rounded down to
    // 2. The entry without a value adds nothing, and the one of hero 8 is left out.
    EXPECT_EQ(Facts::GetContributionAmountOfTypeForHero(*report, 0, 11, *HeroOf(2), 10, ContributionType::SKILL), 2);
    // In the report this type is written as the number 1 and the skills by name, and both forms
    // must be read. The value -0.5 is added as it is and rounded down to -1.
    EXPECT_EQ(Facts::GetContributionAmountOfTypeForHero(*report, 0, 11, *HeroOf(2), 10, ContributionType::EQUIPMENT),
              -1);

    // The attackers have two participants and the defenders one, so only the player's side has
    // allies.
    const DictionaryRef context = Facts::GetEncounterContext(*report, {}, Attacking, Defending, 1);
    EXPECT_EQ(context, (DictionaryRef{{"conflict_type", "collaborative"},
                                      {"site_type", 101},
                                      {"is_rally", false},
                                      {"is_in_city", true},
                                      {"is_pvp", false},
                                      {"location_tag_newcomer", true},
                                      {"conflict_side", "attacking"},
                                      {"self_has_allies", true},
                                      {"opponent_has_allies", false}}));
    // The heroes' facts are written into the same dictionary, which the predicate below reads.
    // This call must therefore come first.
    Facts::UpdateContextWithHeroes(*report, context, HeroOf(2), HeroOf(3), false);
    EXPECT_EQ(context.Get("opponent_participant_type"), Value("pve"));

    // The predicate is built for hero 2 in turn 0 and then applied to the skill's entry in the
    // tables.
    const auto wasUsed = [&](const char* skill, const char* stat) {
        return Facts::GetSkillsUsedPredicate(*report, stat, 0, HeroOf(2), context,
                                             {})(*TechTreeStore::Tables().skills[skill]);
    };
    EXPECT_TRUE(wasUsed("eye_for_colour", "wits"));
    // This skill is also listed among the hero's contributions, so being listed isn't enough: it
    // must go with the stat in question.
    EXPECT_FALSE(wasUsed("strong_back", "wits"));
    // The report credits this skill to hero 8, so it doesn't count for hero 2.
    EXPECT_FALSE(wasUsed("warm_welcome", "charm"));
}

} // namespace
} // namespace Pellory
