/*
 * Checks how much of a reward is safe from attack, and how the popup and the bubble show it. Up to
 * three protections add up: a permanent one, one from the hero who defends the home, and one from
 * heroes that others have sent. `Protect` and `Reinforce` set them, `Open` shows the popup, and
 * the client then asks the server for the reinforcing heroes. Helpers don't count until
 * `AnswerWithHeroes` has answered that call.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/text/text.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/reward_service.h"
#include "game/inventory/ui/reward_cap_detail_bubble_populator.h"
#include "game/inventory/ui/reward_with_cap_detail_populator.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/records/site_type.h"
#include "runtime/format.h"
#include "tests/game/inventory/inventory_fixture.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

using enum RewardType;
using enum AttributeSourceType;

constexpr const char* heroesCall = "game/user/get_user_heroes_at_location/";
constexpr const char* popup = "Inventory/RewardWithCapDetailPopup";
const RealmKey myCity(100, 1);

class RewardCapTest : public WithPossessions<RealmTest> {
protected:
    /// Hero 1 defends the home. Another player can send a hero of type 4 to help. For each rank of this helper, 100
    /// more of each resource are safe from attackers.
    void SetUp() override {
        RealmTest::SetUp();
        Assets::Instantiate("Common/Interface");
        // Curve 900 turns the rank of a helper into an amount, so rank 3 adds 300. The skill has a
        // row for each of two sources, and the sums expected below contain the one with curve 900.
        ReceiveTables(R"({"attribute_curves": {"900": {"curve_id": 900, "levels": {"1": 100, "2": 200, "3": 300}}},
            "skill_attributes": {"strong_back": [
                {"skill_id": "strong_back", "attribute_name": "encounter_loot_protected_cap", "source": 2005,
                 "affected_hero_scope": "acting", "attribute_amount_curve_id": 900, "active": true},
                {"skill_id": "strong_back", "attribute_name": "encounter_loot_protected_cap", "source": 2,
                 "affected_hero_scope": "acting", "attribute_amount_curve_id": 112, "active": true}]}})");
        SetDefending(true);
        Send({Owned(playerId, myCity)});
    }

    // Sends the whole row of hero 1 again, so a later call overwrites the earlier one, and
    // `defending` is all that differs.
    void SetDefending(bool isDefending) {
        ReceiveRow("user_heroes", 1,
                   {{"hero_type", 1},
                    {"active", true},
                    {"hero_tier", 1},
                    {"hero_rank", 1},
                    {"level", 1},
                    {"health", 200},
                    {"post_id", 11},
                    {"defending", isDefending}});
    }

    // Each amount has its own source. A second call replaces the amounts of the first instead of
    // adding to them. The cases below rely on this when the defender's 500 go back to 0.
    static void Protect(float permanently, float byDefender) {
        AttributeStore& store = AttributeStore::Instance();
        store.WriteAttributesToStore({{"encounter_loot_protected_cap", permanently}}, {SOURCE_TYPE_SIMPLE, 7777});
        store.WriteAttributesToStore({{"encounter_loot_protected_cap", byDefender}}, {SOURCE_TYPE_EQUIPMENT_HERO, 1});
    }

    // Two marches head for the home, but the client asks for the heroes of the mate alone, as the
    // call in `AnswerWithHeroes` shows.
    void Reinforce() {
        Send({MarchTo(myCity, mateId, {220, 1}, ",,,,,,,,10"), MarchTo(myCity, strangerId, {220, 2}, ",,,,,,,,2")});
    }

    void AnswerWithHeroes(const std::string& heroesByUser) {
        ExpectCall(heroesCall, {{"other_user_ids", ListRef{mateId}}, {"location_type", 100}, {"location_id", 1}})
            .Answer(R"({"other_users_heroes_shallow_stats": )" + heroesByUser + "}");
        player.Settle();
    }

    // Closes what is open first, so a test can call this repeatedly. `model` belongs to the view
    // opened last, and is fetched once that view is up, for `Fills` and the tests to read.
    void Open(RewardType type, int id) {
        ViewManager::Instance().DismissAllViews();
        player.Settle();
        const ViewHash hash = ViewManager::Instance().PresentView(
            PelloryViewConstants::Instance().viewRewardWithCapDetailPopup,
            RewardWithCapDetailPopulator::BuildArgs(type, id, {}, true, nullptr, true,
                                                    RewardService::GetProtectedCapContext(false, SiteType::USER_CITY)));
        player.WaitForView(popup);
        ViewManager::Instance().PerformAction(
            hash, [&](Handle<ViewController> view) { model = view->GetComponent<WidgetModel>(); });
    }

    /// Returns the text of each marker at the progress bar, and its position along the bar from 0 to 1.
    std::string Pointers() {
        std::string shown;
        for (const char* name : {"Pointer 1", "Pointer 2", "Pointer 3"}) {
            const Handle<Text> label = player.Sees(name) ? player.Find(name).GetComponent<Text>() : nullptr;
            shown += label ? Format("[{0} {1:f2}]", label->GetText(), label->GetRectTransform().AnchorMin().x) : "[]";
        }
        return shown;
    }

    std::string Fills() {
        player.Settle();
        const auto fill = [&](const char* key) { return model->Item(key).As<float>(); };
        return Format("{0:f2} {1:f2} {2:f2}", fill("reward_cap_progress"), fill("reward_cap_progress_2"),
                      fill("reward_cap_progress_3"));
    }

    Handle<WidgetModel> model;
    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
};

TEST_F(RewardCapTest, EachDifferentCapHasAPointer) {
    // The reinforced cases stand last, because the marches stay for the cases after them. In the
    // last one 1,000, 500 and 300 add up to 1,800, so the markers stand at 1000/1800 = 0.56,
    // 1500/1800 = 0.83 and 1. With two caps, the larger one is in the second marker and the
    // smaller in the third.
    const struct {
        float permanent, byDefender;
        bool isReinforced;
        const char* pointers;
    } cases[] = {
        {0, 0, false, "[][][0 0.00]"},
        {1000, 0, false, "[][][1k 1.00]"},
        {1000, 500, false, "[][1.5k 1.00][1k 0.67]"},
        {1000, 0, true, "[][1.3k 1.00][1k 0.77]"},
        {1000, 500, true, "[1k 0.56][1.5k 0.83][1.8k 1.00]"},
    };
    for (const auto& [permanent, byDefender, isReinforced, pointers] : cases) {
        Protect(permanent, byDefender);
        if (isReinforced)
            Reinforce();
        Open(RESOURCE, coins);
        if (isReinforced)
            AnswerWithHeroes(R"({"2": [{"hero_type": 4, "hero_tier": 1, "hero_rank": 3}]})");
        EXPECT_EQ(Pointers(), pointers);
    }

    // A protection that only concerns resources has no effect on items.
    ReceiveConfig(R"({"lootable_counter_unit_ids": [101]})");
    ReceiveTables(R"({"attribute_group_sets": {"encounter_loot_protected_cap": {"encounter_loot_protected_cap": [
        {"name": "encounter_loot_protected_cap", "attribute_name": "encounter_loot_protected_cap", "math_type": 0,
         "context": {"reward_type": "resource"}, "active": true}]}}})");
    // The 1,000 and 500 of the last case are still in the store, so the 0 comes from the context
    // of the attribute.
    Open(ITEM, 101);
    EXPECT_EQ(Pointers(), "[][][0 0.00]");
}

TEST_F(RewardCapTest, TheBarFollowsTheHoldingTheDefendersAndTheReinforcers) {
    // The sum is 1,502.5, which leaves 98 of 1,600 in danger as long as the answer about the
    // helpers is still to come.
    Protect(1000.5f, 502);
    Reinforce();
    ReceiveResource(timber, 1600);
    Open(RESOURCE, timber);
    EXPECT_TRUE(player.Sees("98 Timber in danger!"));
    EXPECT_EQ(model->Item("navigation_link_params").AsDictionary().Get("resource_type"), "RES3");

    // If a player has sent several heroes, only the first one protects resources. If two players have sent heroes of
    // the same type, both protect resources.
    const std::string heroes = R"({"2": [{"hero_type": 4, "hero_tier": 1, "hero_rank": 1},
                                         {"hero_type": 4, "hero_tier": 1, "hero_rank": 3}],
                                   "3": [{"hero_type": 4, "hero_tier": 1, "hero_rank": 2}], "4": []})";
    // Ranks 1 and 2 add 100 + 200 = 300, so the cap rises to 1,802.5 and covers the 1,600.
    AnswerWithHeroes(heroes);
    EXPECT_TRUE(player.Sees("Nobody can take this from you."));
    ReceiveResource(timber, 2000);
    // The parts end at 1000.5, 1502.5 and 1802.5 of 1802.5. A holding of 2,000 fills each of them,
    // while 500 / 1802.5 = 0.28 ends within the first.
    EXPECT_EQ(Fills(), "0.56 0.83 1.00");
    player.SaveScreenshot("reward_cap_reinforced");
    ReceiveResource(timber, 500);
    EXPECT_EQ(Fills(), "0.28 0.28 0.28");

    player.Tap("Protection Details");
    player.SaveScreenshot("reward_cap_parts");
    EXPECT_TRUE(player.Sees("1000") && player.Sees("502") && player.Sees("300"));
    player.Tap("Okay");
    // Coming back from the details makes the client ask for the heroes again.
    AnswerWithHeroes(heroes);
    SetDefending(false);
    // Without the defender's 502 the cap is 1,300.5, and 500 / 1300.5 = 0.38.
    EXPECT_EQ(Fills(), "0.38 0.38 0.38");

    SetDefending(true);
    player.Tap("Get More");
    player.WaitForView("Inventory/ContextualInventoryPopup");
    EXPECT_FALSE(player.Sees("500 / 1,502")) << "which is what is safe, not what there is room for";
    UIInventoryService::PresentContextualInventoryViewForReward(RESOURCE, timber, 600);
    player.WaitFor("500 / 600");
}

TEST_F(RewardCapTest, NothingIsInDangerBehindAShield) {
    // This test sets no protection, so the 1,600 can be safe through the state of the city alone.
    Send({Owned(playerId, myCity, {{"row_version", 2}, {"state", 1}, {"state_expiry_time", Now() + 30}})});
    ReceiveResource(timber, 1600);
    Open(RESOURCE, timber);
    EXPECT_TRUE(player.Sees("Nobody can take this from you."));
}

TEST_F(RewardCapTest, ReinforcersCountOnlyWhileTheyAreKnownToBeThere) {
    const std::string heroes = R"({"2": [{"hero_type": 4, "hero_tier": 1, "hero_rank": 3}]})";
    Protect(1000, 0);
    Reinforce();
    Open(RESOURCE, coins);
    TakeCall(heroesCall).Refuse("They have gone home");
    player.Settle();
    EXPECT_EQ(Pointers(), "[][][1k 1.00]");
    // After the refusal the client asks again by the time the popup is closed, and the answer
    // below goes to that call.
    player.Advance(10);
    player.Tap("Close");
    AnswerWithHeroes(heroes);

    Open(RESOURCE, coins);
    AnswerWithHeroes(heroes);
    player.Tap("Protection Details");
    // Deletes the mate's march while the details cover the popup. The 300 must be gone when it is
    // back, without another call to answer.
    Send({Deletion({220, 1}, 2)});
    player.Tap("Okay");
    EXPECT_EQ(Pointers(), "[][][1k 1.00]");
}

TEST_F(RewardCapTest, EnergyCountsDownAndOtherRewardsLeadToTheStore) {
    ReceiveTownhall(1);
    ReceiveEnergy(20, 1);
    Open(ENERGY, 1);
    player.WaitFor("More in 04:55");
    player.SaveScreenshot("reward_cap_energy");
    EXPECT_FALSE(player.Sees("Protection Details"));
    // At most 4:55 of the countdown was left, so 300 seconds end it and 20 becomes 21.
    clock.Advance(TimeSpan::FromSeconds(300));
    player.WaitFor("21 / 50");
    player.Tap("Get More");
    player.WaitFor("Fizzy Drink");
    EXPECT_TRUE(player.Sees("21 / 50"));
    player.TapInCell("Fizzy Drink", "Buy");
    EXPECT_TRUE(player.CanTap("More"));
    EXPECT_FALSE(player.CanTap("Less")) << "room for energy is no need of any";

    Open(PREMIUM, 0);
    player.Tap("Get More");
    EXPECT_TRUE(player.SeesView("Store/StoreDialog"));
    EXPECT_FALSE(player.SeesView(popup));

    ReceiveConfig(R"({"unfolding_overrides": {"STORE": 0}})");
    Open(PREMIUM, 0);
    player.Tap("Get More");
    EXPECT_FALSE(player.SeesView("Store/StoreDialog"));

    ViewManager::Instance().DismissAllViews();
    // An unknown item makes the popup close by itself and log an error.
    ViewManager::Instance().PresentView(popup, "modal", {ITEM, 999, true});
    player.Advance(1);
    EXPECT_FALSE(player.SeesView(popup));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Reward Detail does not exist")));
}

TEST_F(RewardCapTest, TheBubbleSaysHowMuchIsInDanger) {
    Protect(1000.5f, 500);
    // Amounts of 5,000 exceed the cap, yet these rewards are shown as protected, two of them under
    // a substitute name.
    const struct {
        RewardType type;
        int id;
        int64_t amount;
        const char* text;
    } cases[] = {
        {RESOURCE, timber, 1000, "Protected from attacks: Timber"},
        {RESOURCE, 4, 5000, "Protected from attacks: Status"},
        {RESOURCE, 99, 5000, "Protected from attacks: Unknown Reward"},
        {NONE, 1, 5000, "Protected from attacks: Unknown Reward"},
        {RESOURCE, timber, 2200, "1,200 Timber in danger!"},
    };
    for (const auto& [type, id, amount, text] : cases) {
        ViewManager::Instance().DismissAllViews();
        player.Settle();
        // The filter lets global sources through, so the defender's 500 don't count: 2,200 less
        // the permanent 1,000.5 is shown as 1,200.
        ViewManager::Instance().PresentView(
            "Inventory/RewardCapDetailBubble", "bubble_over",
            RewardCapDetailBubblePopulator::BuildArgs({}, type, id, amount, {}, &AttributeSourceUtils::IsGlobalSource));
        player.WaitFor(text);
    }
    player.Settle();
    player.SaveScreenshot("reward_cap_bubble");
}

} // namespace
} // namespace Pellory
