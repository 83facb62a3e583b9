/*
 * Plays reward reveals on a simulated screen and checks what the player sees, can tap and has to
 * wait for. Reveal sends rewards through RewardService in one of three ways: a burst of icons that
 * fly to counters, a chest whose views follow one another, or a summary that stays until the
 * player leaves it. Tests of burst details call RewardBurstController directly, and tests of a
 * chest's order read the steps from BuildSequence without showing them. Completions raise a
 * counter in the fixture, which tells a finished reveal from one that still runs or has finished
 * twice.
 */
#include "engine/canvas/rect_transform.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_burst_components.h"
#include "game/inventory/ui/rewards/reward_reveal_factories.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using enum RewardType;
using Rewards = std::vector<Ref<Reward>>;
using Sequential = SequentialRewardRevealFactory;
using testing::ElementsAre;
using testing::HasSubstr;

class RewardRevealTest : public JourneyTest {
protected:
    // The first target names no reward id and so takes any RESOURCE, while the second takes only
    // id 2. They sit in opposite corners, so the place where an icon lands tells which of them it
    // flew to.
    RewardRevealTest() {
        WriteData("views/counters.xml", R"(<View transition="Transitions/Instant">
            <Node name="Any" anchor="top_left"><RewardBurstTarget rewardType="RESOURCE"/></Node>
            <Node name="Second" anchor="top_right"><RewardBurstTarget rewardType="RESOURCE" rewardId="2"/></Node>
          </View>)");
    }

    void Reveal(const Rewards& rewards, RewardRevealType type) {
        RewardService::RevealRewards(rewards, type, nullptr, [this] { ++completions; });
    }

    static RewardBurstController& Burst() { return RewardBurstController::Instance(); }
    // Returns the amount texts as well as the icons, since both are pooled objects below the
    // controller's node. Finished flyers leave that node, so an empty list means that the burst is
    // over.
    static std::vector<Handle<PoolableObject>> FlyingIcons() {
        return Burst().Node().GetComponentsInChildren<PoolableObject>();
    }

    int completions = 0;
};

TEST_F(RewardRevealTest, CurrenciesBurstAtOnceAndOtherRewardsFollowOneByOne) {
    Reveal({New<Reward>(ITEM, 101, 2), New<Reward>(RESOURCE, 1, 1000), New<Reward>(PREMIUM, 1, 64),
            New<Reward>(ITEM, 301, 7)},
           RewardRevealType::REWARD_BURSTING);
    // Ten things fly over the screen: five icons of one currency, three icons of another, and a text with the amount of
    // each.
    EXPECT_EQ(FlyingIcons().size(), 10);
    // The checks fall 0.4, 0.8, 1.5 and 2.5 seconds after the start. Both currencies show at the
    // first, the first item at the second, and the other item at the third, when the currencies
    // are gone. Completion comes only after the last item.
    player.Advance(0.4);
    EXPECT_TRUE(player.Sees("1k") && player.Sees("64") && !player.Sees("X2"));
    player.Advance(0.4);
    EXPECT_TRUE(player.Sees("X2") && !player.Sees("X7"));
    player.Advance(0.7);
    EXPECT_TRUE(player.Sees("X7") && !player.Sees("64"));
    EXPECT_EQ(completions, 0);
    player.Advance(1);
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(FlyingIcons().empty());

    // The limit holds for each reward. A million gives 3 icons and a text, an amount of 1 gives
    // one icon and a text, which makes 6 flyers.
    Burst().maxResourceIconCount = 3;
    Burst().PlayAnimation({New<Reward>(RESOURCE, 2, 1'000'000), New<Reward>(RESOURCE, 3, 1)}, nullptr);
    EXPECT_EQ(FlyingIcons().size(), 6);
    player.SaveScreenshot("reward_burst");
}

TEST_F(RewardRevealTest, ABurstAlwaysCompletesAndUnblocks) {
    Present({"Kit/GalleryPopup", "modal"});
    // Each case pairs rewards with whether an error is expected. No rewards, a zero amount or
    // RESOURCE 9 end quietly, while ITEM 999 and the reward group log an error. The group stands
    // both last and first, because a failure at either place must not keep the burst from
    // completing.
    const std::tuple<Rewards, bool> cases[] = {
        {{}, false},
        {{New<Reward>(RESOURCE, 9, 5)}, false},
        {{New<Reward>(PREMIUM, 1, 0)}, false},
        {{New<Reward>(ITEM, 101, 0)}, false},
        {{New<Reward>(ITEM, 999, 1)}, true},
        {{New<Reward>(ITEM, 101, 1), New<Reward>(CUSTOM_REWARD_GROUP, 1, 1)}, true},
        {{New<Reward>(CUSTOM_REWARD_GROUP, 1, 1), New<Reward>(ITEM, 101, 1)}, true},
    };
    for (const auto& [rewards, isLogged] : cases) {
        SCOPED_TRACE(Value(rewards).ToString());
        Burst().PlayAnimation(rewards, nullptr, true, [this] { ++completions; });
        // Some bursts complete within the call and others later. In both cases the popup behind
        // must accept taps exactly when the completion has run.
        EXPECT_EQ(player.CanTap("Collect"), completions == 1);
        player.Advance(0.4);
        EXPECT_FALSE(player.Sees("X0"));
        player.Advance(2);
        // The exchange also resets the counter for the next case, so a second completion in any
        // case would show up as a 2.
        EXPECT_EQ(std::exchange(completions, 0), 1);
        EXPECT_TRUE(player.CanTap("Collect") && FlyingIcons().empty());
        EXPECT_EQ(!log.TakeErrors().empty(), isLogged);
    }
}

TEST_F(RewardRevealTest, RewardsFlyToTheMostSpecificTargetOnTheScreen) {
    const Handle<ViewController> counters = Present({"Counters", "top_hud"});
    // A target that names the reward's id wins over one that names only its type. The default
    // target serves types for which the screen has none, such as ITEM.
    const auto targetOf = [](RewardType type, int id) { return Burst().GetRewardBurstTarget(type, id)->Name(); };
    EXPECT_EQ(targetOf(RESOURCE, 1), "Any");
    EXPECT_EQ(targetOf(RESOURCE, 2), "Second");
    EXPECT_EQ(targetOf(ITEM, 2), "Default Target");

    const Handle<SceneNode> origin = counters->Node().Find("Any");
    BurstRewardRevealUtility::RevealRewards({New<Reward>(RESOURCE, 2, 1)}, origin);
    Vector3 lastPosition = FlyingIcons().at(0)->Node().Position();
    EXPECT_EQ(lastPosition, origin->Position());
    // An icon's position can't be read once it has gone, so the loop moves one frame at a time and
    // keeps the last position seen. That is where the icon landed, to within one frame.
    for (; !FlyingIcons().empty(); player.Advance(1.0 / 60))
        lastPosition = FlyingIcons()[0]->Node().Position();
    EXPECT_NEAR(lastPosition.x, counters->Node().Find("Second")->Position().x, 1);

    // Targets in hidden views don't count, so the lookup that found Second before now falls back
    // to the default.
    ViewManager::Instance().HideViewsInLayerGroup("hud");
    player.Settle();
    EXPECT_EQ(targetOf(RESOURCE, 2), "Default Target");
}

TEST_F(RewardRevealTest, ABurstFromACornerStaysOnTheScreen) {
    const Handle<ViewController> counters = Present({"Counters", "top_hud"});
    Burst().PlayAnimation({New<Reward>(RESOURCE, 2, 1000)}, counters->Node().Find("Second"));
    player.Advance(0.3);
    for (const Handle<PoolableObject>& flyer : FlyingIcons()) {
        // The position is converted to the controller's own space, in which its rectangle is
        // given. Scaling it by 1.05 demands a margin: a flyer 100 units from the origin must still
        // fit at 105.
        const Vector3 place = Burst().Node().InverseTransformPoint(flyer->Node().Position());
        EXPECT_TRUE(Burst().GetComponent<RectTransform>()->LocalRect().Contains(place.XY() * 1.05f));
    }
}

TEST_F(RewardRevealTest, AChestGoesFromThePlainestRewardsToHeroes) {
    const Rewards rewards{New<Reward>(HERO_SHARD, 1, 10), New<Reward>(HERO_SHARD, 2, 3),
                          New<Reward>(ITEM, 101, 1),      New<Reward>(CUSTOM_REWARD_GROUP, 1, 1),
                          New<Reward>(PREMIUM, 1, 5),     New<Reward>(ITEM, 401, 1),
                          New<Reward>(ITEM, 101, 1),      New<Reward>(ITEM, 999, 1),
                          New<Reward>(RESOURCE, 1, 9),    New<Reward>(EQUIPMENT, 1001, 1)};
    const auto steps = Sequential::BuildSequence(
        rewards, New<SequentialRewardRevealContext>(DictionaryRef{{"chest_asset", "Chests/Oak"}}, nullptr));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Unsupported reward type!CUSTOM_REWARD_GROUP")));

    std::vector<std::string> shown;
    // The loop variable has to be a reference, because the check of args[4] compares addresses to
    // find out which step is the first. A copy would never match.
    for (const auto& step : steps) {
        const ListRef args = step.ViewArgs({});
        const std::string what = args[0].IsList() ? Format("{0} rewards", args[0].AsList().Count())
                                                  : Format("id {0}", args[0].As<Ref<Reward>>()->rewardId);
        // args[1] is the number of steps still to come, so eight steps count from 7 down to 0.
        // args[0] is a list for views that show several rewards and a single reward for the
        // others.
        shown.push_back(Format("{0} {1}: {2}", args[1], step.revealView.viewAddress, what));
        EXPECT_EQ(args[2], "Chests/Oak");
        EXPECT_EQ(args[4], &step == &steps.front());
    }
    EXPECT_THAT(shown,
                ElementsAre("7 Inventory/MultiRewardReveal: 1 rewards", "6 Inventory/MultiRewardReveal: 1 rewards",
                            "5 Inventory/FurnitureRewardReveal: id 1001", "4 Inventory/SingleRewardReveal: id 401",
                            "3 Inventory/SingleRewardReveal: id 1", "2 Inventory/HeroRewardReveal: id 2",
                            "1 Inventory/HeroRewardReveal: id 1", "0 Inventory/SummaryRewardReveal: 9 rewards"));
    // A single reward needs no summary after it, so there is one step. The context may be null.
    EXPECT_EQ(Sequential::BuildSequence({rewards[2]}, nullptr).size(), 1);
}

TEST_F(RewardRevealTest, EachViewOfAChestGivesWayToTheNext) {
    // Shows the summary's view instead of the view that reveals several rewards. Both accept the same arguments.
    auto& views = PelloryViewConstants::Instance();
    // The constants are shared by all tests in the process, so the original view is kept and put
    // back at the end.
    const ViewLayerPair originalView = std::exchange(views.viewMultiRewardReveal, views.viewSummaryRewardReveal);
    const Rewards rewards{New<Reward>(ITEM, 104, 1), New<Reward>(RESOURCE, 1, 9)};

    Reveal(rewards, RewardRevealType::CHEST_OPENING);
    // Each pair says which rewards are visible in one step. The coins come first although the item
    // leads the list, then the item alone, and at last the summary with both.
    for (const auto& [coins, notes] : {std::pair{true, false}, {false, true}, {true, true}}) {
        player.WaitFor(notes ? "Crib Notes" : "Coins");
        player.Settle();
        EXPECT_EQ(player.Sees("Coins"), coins);
        EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("modal"), 1);
        EXPECT_EQ(completions, 0);
        player.Tap("Continue");
    }
    EXPECT_EQ(completions, 1);

    Reveal(rewards, RewardRevealType::CHEST_OPENING);
    player.WaitFor("Coins");
    // Going back from the first step ends the whole reveal, not just that step, and still
    // completes it once.
    player.PressBack();
    EXPECT_EQ(completions, 2);
    // Nothing can be shown for this item, so the reveal completes within the call and leaves
    // neither the ongoing flag nor a blocking view behind.
    Reveal({New<Reward>(ITEM, 999, 1)}, RewardRevealType::CHEST_OPENING);
    EXPECT_EQ(completions, 3);
    EXPECT_FALSE(RewardService::rewardRevealOngoing.Val() || ViewManager::Instance().HasBlockingViews());

    // The reveal skips a view that can't be loaded, and a reward proxy that stands for a reward of an unsupported type.
    views.viewMultiRewardReveal = {"Nowhere", "modal"};
    ReceiveTables(R"({"reward_proxies": {"5": [
        {"proxy_id": 5, "reward_type": 100, "reward_id": 1, "start_date": 0, "end_date": 2000000000}]}})");
    Reveal({New<Reward>(REWARD_PROXY, 5, 1), New<Reward>(RESOURCE, 1, 9)}, RewardRevealType::CHEST_OPENING);
    player.Settle();
    EXPECT_EQ(completions, 4);
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Unsupported reward type!CUSTOM_REWARD_GROUP")));
    views.viewMultiRewardReveal = originalView;
}

TEST_F(RewardRevealTest, TheSummaryExplainsEachRewardAndWaitsForThePlayer) {
    Reveal({}, RewardRevealType::REWARD_SUMMARY);
    EXPECT_EQ(std::exchange(completions, 0), 1) << "there is nothing to show";
    // Hero 3 has 4 of the 10 shards it needs and hero 4 has all 10, so only the latter can lead on
    // to the hero's screen.
    Receive(R"({"user_heroes": {"3": {"hero_type": 3, "unlocked": true, "shards": 4, "rank_shards_end": 10},
                                "4": {"hero_type": 4, "unlocked": true, "shards": 10, "rank_shards_end": 10}}})");
    Reveal({New<Reward>(RESOURCE, 1, 12500), New<Reward>(PREMIUM, 1, 50), New<Reward>(ITEM, 102, 3),
            New<Reward>(EQUIPMENT, 1001, 1), New<Reward>(HERO_SHARD, 3, 4), New<Reward>(HERO_SHARD, 4, 10),
            New<Reward>(REQUIREMENT, 901, 1)},
           RewardRevealType::REWARD_SUMMARY);
    player.WaitFor("×12.5k");
    player.Settle();
    player.SaveScreenshot("reward_summary");
    // Rewards are found by their amount text. The requirement is found by its name instead.
    // Closing a detail popup returns to the summary without completing the reveal.
    for (const auto& [amount, picture] :
         {std::pair{"×1", "furniture"}, {"×4", "shard"}, {"×3", "item"}, {"Borrowed Desk", "perk"}}) {
        player.Tap(amount);
        player.WaitForView("Inventory/RewardDetailPopup");
        player.SaveScreenshot(std::string("reward_detail_") + picture);
        player.Tap("Close");
    }
    EXPECT_EQ(completions, 0);
    // The player has enough shards for this hero, so the summary closes and the hero's screen opens.
    player.Tap("New");
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("dialog"), 1);
}

TEST_F(RewardRevealTest, TwoOfAKindTakeOneStepAndTheSummary) {
    using enum RewardType;
    Receive(R"({"user_heroes": {"4": {"hero_type": 4, "unlocked": true, "shards": 10, "rank_shards_end": 10}}})");
    const Rewards shards{New<Reward>(HERO_SHARD, 4, 4), New<Reward>(HERO_SHARD, 4, 6)};
    const auto better = New<Reward>(EQUIPMENT, 1001, 1);
    better->properties = DictionaryRef{{"c_progression", 4}};
    const Rewards sofas{New<Reward>(EQUIPMENT, 1001, 1), better};
    // Shards of one hero add up, 4 + 6 = 10, whereas two pieces of the same equipment keep an
    // amount of 1 even if their properties differ. In both cases the summary still lists the two
    // rewards apart.
    for (const auto& [rewards, amount] : {std::pair(shards, 10), {sofas, 1}}) {
        const auto steps = Sequential::BuildSequence(rewards, {});
        ASSERT_EQ(steps.size(), 2);
        EXPECT_EQ(steps[0].ViewArgs({})[0].As<Ref<Reward>>()->amount, amount);
        EXPECT_EQ(steps[1].ViewArgs({})[0].AsList().Count(), 2);
    }
}

} // namespace
} // namespace Pellory
