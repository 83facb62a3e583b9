/*
 * Checks the data that hero screens are given: cards, shard rewards, biographies, stat bars and
 * skill icons, plus the hero picker for testers. The factory reads stored heroes, tables or battle
 * records and writes into a dictionary or list that the caller passes in. Two helpers reduce that
 * output to short lists of text that can be compared in one line. Several tests fill the same
 * container repeatedly, so values left over from an earlier call would show up as failures.
 */
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_cheat_provider.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/reports/model/encounter_participant.h"
#include "game/reports/model/encounter_turn.h"
#include "tests/game/heroes/hero_fixture.h"

namespace Pellory {
namespace {

using Factory = HeroWidgetDataFactory;
using testing::ElementsAre;
using Keys = std::vector<std::string>;

// Keeps the keys whose value equals true, so numbers, texts and false flags drop out. The order of
// `data.Keys()` is preserved, and comparisons with a `Keys` list depend on it.
Keys TrueKeys(const DictionaryRef& data) {
    Keys keys = data.Keys();
    std::erase_if(keys, [&](const std::string& key) { return data.Get(key) != true; });
    return keys;
}

/// Returns "<skill> <level>" for each icon, and adds " locked" if the skill is locked.
Keys Described(const ListRef& icons) {
    Keys texts;
    for (const Value& icon : icons) {
        // The second element of the detail parameters is the skill's id. The word is added for a
        // value of true and for nothing else.
        texts.push_back(Format("{0} {1}{2}", icon.Get("ability_detail_params").AsList()[1],
                               icon.Get("ability_level_number"), icon.Get("is_locked") == true ? " locked" : ""));
    }
    return texts;
}

using HeroWidgetData = HeroTest;

TEST_F(HeroWidgetData, ACardShowsOnePlaceAndItsMostUrgentState) {
    // One card serves all the calls below, so the factory must also clear flags that no longer
    // apply: after "is_away", the next result must contain "is_home" without it.
    const DictionaryRef card;
    const auto statesWith = [&](const DictionaryRef& changes) {
        Receive(Having(mabel, changes));
        Factory::PopulateHeroCardData(card, StoredHero(mabel));
        return TrueKeys(card);
    };
    const DictionaryRef canRankUp{{"shards", 30}, {"rank_shards_start", 10}, {"rank_shards_end", 30}};
    // Cloned because assigning through the handle would otherwise put zero health into `canRankUp`
    // as well.
    const DictionaryRef exhausted = canRankUp.Clone();
    exhausted["health"] = 0;

    // A hero without a post has no place to be shown in, so neither the home flag nor the away
    // flag is set.
    EXPECT_EQ(statesWith({{"post_id", nullptr}}), Keys());
    EXPECT_EQ(statesWith({{"location_type", 220}, {"location_id", 9}}), Keys{"is_away"});
    EXPECT_EQ(statesWith(canRankUp), (Keys{"is_home", "can_rank_up"}));
    // This hero has the 30 shards for a rank-up too, but exhaustion takes precedence. Once a heal
    // is running, healing in turn takes precedence over exhaustion, so a card carries one state at
    // a time.
    EXPECT_EQ(statesWith(exhausted), (Keys{"is_home", "is_stressed_out"}));
    Receive(Healing(mabel, 60));
    EXPECT_EQ(statesWith(exhausted), (Keys{"is_home", "is_healing"}));
    EXPECT_EQ(card["razeze_name_text"], "Mabel");
    EXPECT_EQ(card["navigation_link_params"].Get("hero_type"), "1");
}

TEST_F(HeroWidgetData, ShardsLeadFromLockedThroughNewToUpgradable) {
    // No value means that no record is received and Wren stays unmet. An empty dictionary is
    // different: it stores her with the default record, which is that of a hired hero.
    const auto rewardWith = [&](std::optional<DictionaryRef> changes) {
        if (changes)
            Receive(Having(wren, *changes));
        const DictionaryRef data;
        Factory::PopulateHeroShardReward(data, wren);
        return data;
    };
    const auto unhired = [](int shards) {
        return DictionaryRef{{"active", false}, {"hero_rank", 0}, {"shards", shards}, {"rank_shards_end", 10}};
    };

    const DictionaryRef unmet = rewardWith(std::nullopt);
    EXPECT_EQ(TrueKeys(unmet), Keys{"is_locked"});
    // No record exists at this point, so the required shards come from elsewhere than the hero,
    // while tier 0 marks her as not yet hired.
    EXPECT_EQ(unmet["required_shards_number"], 10);
    EXPECT_EQ(unmet["roomy_tier_number"], 0);
    EXPECT_EQ(unmet["roomy_star_tier"].Get("star_tier_value"), 1);

    const DictionaryRef gathering = rewardWith(unhired(4));
    EXPECT_EQ(TrueKeys(gathering), Keys{"is_locked"});
    // Four of ten shards fill 0.4 of the bar. Reaching ten turns the locked hero into a new one
    // who can be hired.
    EXPECT_EQ(gathering["shards_progress"], 0.4f);

    EXPECT_THAT(TrueKeys(rewardWith(unhired(10))), testing::Contains("is_new_hero"));
    const DictionaryRef locked;
    Factory::PopulateLockedHeroCardData(locked, wren);
    EXPECT_EQ(locked["can_hire"], true);
    EXPECT_EQ(locked["current_shards_number"], 0);

    EXPECT_EQ(TrueKeys(rewardWith(DictionaryRef())), (Keys{"is_home", "can_upgrade"}));
}

TEST_F(HeroWidgetData, TheFirstTierStandsInWhereverTheTableListsIt) {
    // Tier 2 is deliberately listed before tier 1, so taking the first entry instead of looking
    // for tier number 1 would return "Grand".
    ReceiveTables(R"({"hero": {"9": {"hero_type": 9, "active": true}}, "hero_tiers": {"9": {
        "2": {"hero_type": 9, "hero_tier": 2, "active": true, "avatar_asset": "Grand", "tagline": ""},
        "1": {"hero_type": 9, "hero_tier": 1, "active": true, "avatar_asset": "Humble", "tagline": "New in Town"}}}})");
    const DictionaryRef locked;
    Factory::PopulateLockedHeroCardData(locked, 9);
    EXPECT_EQ(locked["roomy_thumbnail_address"], "Humble");

    Receive(Having(9, {{"hero_tier", 2}}));
    // The hero is in tier 2, whose tagline is empty, so the text falls back to that of tier 1.
    EXPECT_EQ(Factory::PopulateBioText(9, false), "New in Town");
}

TEST_F(HeroWidgetData, StatBarsAreScaledToTheHeroAndNeverDivideByZero) {
    HeroStatValues base;
    // Every stat gets an entry of zero, which leaves each bar with nothing to be divided by. The
    // progress must then be 0.
    for (const char* stat : AbstractHeroStats::ALL_STATS)
        base[stat] = 0;
    const DictionaryRef data;
    Factory::PopulateHeroStatsData(data, base, base);
    EXPECT_EQ(data["wits_progress"], 0);
    EXPECT_EQ(data["carry_progress"], 0);
    EXPECT_EQ(data["carry_furniture_progress"], 0);

    base["wits"] = 20;
    base["charm"] = 60;
    base["carry"] = 1000;
    // This is a copy, so raising the totals leaves the base values at 20 and 1000.
    HeroStatValues total = base;
    total["wits"] = 40;
    total["carry"] = 2000;
    Factory::PopulateHeroStatsData(data, base, total);
    // Each bar is measured against its own total: wits 20 / 40 = 0.5 and carry 1000 / 2000 = 0.5.
    // The bar that includes furniture is 40 / 40 = 1, and the bonus is 40 - 20 = 20. Charm is
    // unchanged, so its bonus text is empty and its flag stays off.
    EXPECT_EQ(data["wits_progress"], 0.5f);
    EXPECT_EQ(data["wits_furniture_progress"], 1);
    EXPECT_EQ(data["wits_furniture_bonus_number"], "+20");
    EXPECT_EQ(data["charm_furniture_bonus_number"], "");
    EXPECT_EQ(data["carry_progress"], 0.5f);
    EXPECT_EQ(TrueKeys(data), (Keys{"value_enable_wits_bonus", "value_enable_carry_bonus"}));

    // The battle record has health but no stats, so there is no maximum to compare the 5 with, and
    // the stress level must come out as 0.
    const auto withoutStats = FromJson<Ref<EncounterHero>>(R"({"hero_type": 1, "hero_tier": 1, "hero_health": 5})");
    Factory::PopulateEncounterHeroCardData(data, withoutStats);
    EXPECT_EQ(data["roomy_stress_level"], 0);
}

TEST_F(HeroWidgetData, SkillsAreListedByTierOrByWhatCountedInABattle) {
    const ListRef icons;
    // With `getAll`, skills that the hero has not unlocked are listed as well and marked as
    // locked.
    Factory::PopulateHeroAbilityIconList(icons, mabel, 1, 2, false, /*getAll=*/true);
    EXPECT_THAT(Described(icons), ElementsAre("eye_for_colour 2", "warm_welcome 2 locked", "strong_back 2 locked"));

    const auto contributions = FromJson<std::vector<Ref<EncounterTurnContribution>>>(R"([
        {"contribution_type": 2, "contribution_id": "quick_step"},
        {"contribution_type": 0, "contribution_id": "strong_back", "hero_rank": 2},
        {"contribution_type": 2, "contribution_id": "withdrawn", "hero_rank": 3},
        {"contribution_type": 2, "contribution_id": "warm_welcome"}])");
    icons.Clear();
    // Without a filter nothing is listed. With one that accepts every skill, the contribution of
    // type 0 and the "withdrawn" one are still left out.
    Factory::PopulateHeroAbilityIconList(icons, contributions, {}, otto, 1);
    EXPECT_TRUE(icons.IsEmpty());
    Factory::PopulateHeroAbilityIconList(icons, contributions, [](const Skill&) { return true; }, otto, 1);
    EXPECT_THAT(Described(icons), ElementsAre("quick_step 1", "warm_welcome 3"));
}

// Stands in for the debug menu and picks the third option at once, inside the call that offers the
// list. `at` throws if fewer than three options are offered. The other dialogs do nothing and
// never complete.
struct PickingTester : Object, ICheatDebugUIManager {
    void ShowTextEntry(const std::string&, const std::string&, const std::string&,
                       Completion<void(const std::optional<std::string>&)>, const std::string&) override {}
    void ShowStringListSelection(const std::string&, const std::vector<std::string>& options,
                                 Completion<void(const std::string&)> onSelect, bool, bool) override {
        offered = options;
        onSelect(options.at(2));
    }
    void AddArgumentHandlers(const CheatArgumentHandlers&) override {}
    void AddChatCheats(const std::vector<ChatCheatListEntry>&) override {}

    Keys offered;
};

TEST_F(HeroTest, ATesterPicksAHeroTypeByName) {
    const auto tester = New<PickingTester>();
    const auto provider = New<HeroCheatProvider>();
    provider->SetUIManager(tester);
    std::string command;
    // The number at the end of the chosen label, 3 from "Juniper ---- 3", replaces both
    // occurrences of the placeholder H. The command is ready for the check below because the fake
    // answers before this call returns.
    provider->ArgumentHandlers().At("ChooseHero")("hire H H", "H", [&](const std::string& text) { command = text; });
    EXPECT_THAT(tester->offered, ElementsAre("Mabel ---- 1", "Otto ---- 2", "Juniper ---- 3", "Wren ---- 4"));
    EXPECT_EQ(command, "hire 3 3");
}

} // namespace
} // namespace Pellory
