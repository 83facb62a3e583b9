/*
 * Checks how RewardService and the reward extensions find details, owned amounts and targets of
 * rewards, and when a reveal counts as ongoing. The fixture registers small factories for two
 * reward types, and the service passes questions about those types on to them. Troop amounts live
 * in a static dictionary that tests change through Own, so both queries and observers see the
 * changes. Proxies get their targets from tables that a test receives, and PendingReveal holds a
 * reveal open until the test ends it.
 */
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "observation/observable_dictionary.h"
#include "runtime/sort.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/game/harness/writable.h"

namespace Pellory {
namespace {

using enum RewardType;
using testing::ElementsAre;

// PlainFactory has no details for this id, so a reward with it is dropped when hidden rewards are
// to be left out.
constexpr int hiddenId = 13;
// A value of the tests' own, under which PendingReveal is registered as the factory.
constexpr auto testReveal = static_cast<RewardRevealType>(77);

/// A factory with details for every id except `hiddenId`. It doesn't notify anybody when amounts change.
struct PlainFactory : AbstractRewardDetailFactory {
    std::optional<Reward::Detail> GetDetail(int id) const override {
        // std::in_place builds a detail with default values. An empty optional would instead mean
        // that the reward has no details.
        return id == hiddenId ? std::nullopt : std::optional<Reward::Detail>(std::in_place);
    }
    RewardSortKey GetSortKey(int id) const override { return {0, id}; }
};

struct TroopFactory : PlainFactory {
    // Static, so that tests can change the amounts without access to the registered factory. It
    // outlives a single test for the same reason, and the fixture's constructor has to clear it.
    static inline ObservableDictionary<int, Ref<Reward>> owned;

    int64_t GetOwnedAmount(int id, int offset) const override {
        // The offset is taken off even if nothing is owned: 10 owned with an offset of 3 gives 7,
        // and none owned gives -3.
        return (owned.Contains(id) ? owned.At(id)->amount : 0) - offset;
    }
    Callback<> AddObservationOnAmountChange(int id, const AmountObserver& callback) const override {
        return ObserveAmount(owned, id, &Reward::amount, callback);
    }
};

// Keeps the completion instead of running it, so a test decides when the reveal ends. An empty
// list makes it throw, which stands for a factory that fails before it has taken over the
// completion.
struct PendingReveal : Object, IRewardRevealFactory {
    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>&,
                       Completion<> onComplete) override {
        if (rewards.empty())
            throw ArgumentError("Nothing to reveal");
        finish = onComplete;
    }

    Completion<> finish;
};

std::vector<std::string> Texts(const std::vector<Ref<Reward>>& rewards) {
    std::vector<std::string> texts;
    for (const Ref<Reward>& reward : rewards)
        texts.push_back(reward->ToString());
    return texts;
}

/// Adds factories for the reward types TROOP and CHEST, for which the game has none.
class RewardServiceTest : public GameTest {
protected:
    RewardServiceTest() {
        RewardService::RegisterRewardTypeDetailFactory(TROOP, New<TroopFactory>());
        RewardService::RegisterRewardTypeDetailFactory(CHEST, New<PlainFactory>());
        TroopFactory::owned.Clear();
    }

    // Puts a new reward in place of the old one rather than changing its amount, so observers have
    // to notice a replaced entry too.
    static void Own(int id, int amount) { TroopFactory::owned.Put(id, New<Reward>(TROOP, id, amount)); }

    /// Defines reward proxy 5, a reward that stands for different troops at different times. Each entry of `periods`
    /// has the id of a troop, and the start and end of the time in which the proxy stands for it.
    void ReceiveProxy(std::initializer_list<std::array<int, 3>> periods) {
        const ListRef proxies;
        for (const auto& [id, start, end] : periods) {
            proxies.Add(DictionaryRef{
                {"proxy_id", 5}, {"reward_type", TROOP}, {"reward_id", id}, {"start_date", start}, {"end_date", end}});
        }
        // The doubled braces are literal ones for Format, and only {0} is filled in. The table
        // maps the proxy's id to the list of its periods.
        ReceiveTables(Format(R"({{"reward_proxies": {{"5": {0}}}}})", Value(proxies)));
    }
};

TEST_F(RewardServiceTest, ATypeKeepsItsFirstFactoryAndOneWithoutIsAnError) {
    // Registration returns false and leaves TroopFactory in charge, which the check of the owned
    // amount confirms. Owning exactly the cost, 10 of 10, is enough.
    EXPECT_FALSE(RewardService::RegisterRewardTypeDetailFactory(TROOP, New<PlainFactory>()));
    Own(1, 10);
    EXPECT_TRUE(ICloneableRewardExtensions::CanAfford(Cost(TROOP, 1, 10)));
    // A list is affordable only if each cost is. Troop 1 is covered, but no troop 2 is owned.
    EXPECT_FALSE(
        ICloneableRewardExtensions::CanAfford(std::vector<Ref<Cost>>{New<Cost>(TROOP, 1, 1), New<Cost>(TROOP, 2, 1)}));
    EXPECT_THAT([] { ICloneableRewardInfoExtensions::GetDetail(Reward(ROLL, 1, 1)); },
                testing::ThrowsMessage<ArgumentOutOfRangeError>("Unsupported reward type!ROLL"));
}

TEST_F(RewardServiceTest, AProxyStandsForTheRewardOfItsOpenWindow) {
    ReceiveProxy({{1, 100, 200}, {hiddenId, 200, 300}});
    const std::vector<Ref<Reward>> rewards{New<Reward>(REWARD_PROXY, 5, 4), New<Reward>(CHEST, 2, 1)};
    const auto resolve = [&](int at, bool hide) { return Texts(RewardService::ResolveRewards(rewards, hide, at)); };

    // A period includes its start and excludes its end: 199 still belongs to troop 1 and 200
    // already to the next. At 99 and 300 no period is open, so the proxy vanishes from the result.
    // The resolved reward keeps the proxy's amount of 4.
    EXPECT_THAT(resolve(199, true), ElementsAre("(TROOP, 1, 4)", "(CHEST, 2, 1)"));
    EXPECT_THAT(resolve(200, false), ElementsAre("(TROOP, 13, 4)", "(CHEST, 2, 1)"));
    EXPECT_THAT(resolve(200, true), ElementsAre("(CHEST, 2, 1)"));
    EXPECT_THAT(resolve(300, false), ElementsAre("(CHEST, 2, 1)"));
    EXPECT_THAT(resolve(99, false), ElementsAre("(CHEST, 2, 1)"));
    // Resolving makes new rewards and leaves the given ones as they were.
    EXPECT_EQ(rewards[0]->rewardType, REWARD_PROXY);
}

TEST_F(RewardServiceTest, AProxyAnswersForItsTargetAndFollowsTheTables) {
    const Reward proxy(REWARD_PROXY, 5, 1);
    Own(1, 10);
    Own(2, 20);
    // Without any period the proxy has no target, which hides it and isn't an error.
    EXPECT_FALSE(ICloneableRewardInfoExtensions::ShouldDisplay(proxy));
    ReceiveProxy({{1, 0, Now() + 60}});
    EXPECT_EQ(ICloneableRewardInfoExtensions::GetOwnedAmount(proxy, 3), 7);
    // New tables replace the target, so the amount must come from troop 2 at once and not from a
    // target remembered from the call before.
    ReceiveProxy({{2, 0, Now() + 60}});
    EXPECT_EQ(ICloneableRewardInfoExtensions::GetOwnedAmount(proxy), 20);
}

TEST_F(RewardServiceTest, MergingAddsUpCopiesInOrderOfFirstAppearance) {
    const std::vector<Ref<Reward>> rewards{New<Reward>(ITEM, 1, 2), New<Reward>(RESOURCE, 1, 5),
                                           New<Reward>(ITEM, 1, 3)};
    EXPECT_THAT(Texts(RewardService::MergeRewards(rewards)), ElementsAre("(ITEM, 1, 5)", "(RESOURCE, 1, 5)"));
    // The sum 2 + 3 goes into a new reward. Adding it to the first copy would change the caller's
    // list.
    EXPECT_EQ(rewards[0]->amount, 2);
}

TEST_F(RewardServiceTest, ObservesTheAmountsThatCanBeObservedUntilToldToStop) {
    std::vector<std::pair<int64_t, int64_t>> amountChanges;
    // CHEST has a factory that can't observe amounts, and this call passes over it instead of
    // failing. Troop 3 isn't among the costs, so its change isn't reported, nor is any change
    // after stop.
    const Callback<> stop = RewardService::AddObservationOnAmountChangeSafe(
        std::vector<Ref<Cost>>{New<Cost>(CHEST, 1, 1), New<Cost>(TROOP, 1, 1), New<Cost>(TROOP, 2, 1)},
        [&](int64_t before, int64_t after) { amountChanges.emplace_back(before, after); });
    Own(1, 4);
    Own(2, 6);
    Own(3, 8);
    stop();
    Own(1, 5);
    Own(2, 5);
    EXPECT_THAT(amountChanges, ElementsAre(std::pair(0, 4), std::pair(0, 6)));
}

TEST_F(RewardServiceTest, DescriptionsWithASortOrderComeFirstEvenWhenReversed) {
    std::vector<Ref<RewardDescription>> descriptions;
    for (const std::optional<int> sortOrder : {std::optional<int>(), {2}, {}, {1}}) {
        // The ids run from 0 to 3 in order of creation, which decides the order of descriptions
        // without a sort order.
        const Reward reward(TROOP, static_cast<int>(descriptions.size()), 1);
        descriptions.push_back(ICloneableRewardExtensions::AsRewardDescription(reward));
        Writable(*descriptions.back()).sortOrder = sortOrder;
    }
    // The array holds its own references, so the four names stay with their descriptions while the
    // vector is sorted. Their sort orders are none, 2, none and 1.
    const auto& [a, b, c, d] = std::array{descriptions[0], descriptions[1], descriptions[2], descriptions[3]};
    Sort(descriptions, RewardDescriptionComparer());
    EXPECT_THAT(descriptions, ElementsAre(d, b, a, c));
    Sort(descriptions, RewardDescriptionComparer(true));
    // Reversing affects only the descriptions without a sort order, c before a. Those with one
    // keep their place in front and their ascending order, d before b.
    EXPECT_THAT(descriptions, ElementsAre(d, b, c, a));
}

TEST_F(RewardServiceTest, ARevealIsOngoingUntilItCompletesFailsOrIsCutShortByARestart) {
    const ObservableObject<bool>& ongoing = RewardService::rewardRevealOngoing;
    const std::vector<Ref<Reward>> rewards{New<Reward>(TROOP, 1, 1)};
    const auto reveal = New<PendingReveal>();
    RewardService::RegisterRewardRevealFactory(testReveal, reveal);

    EXPECT_FALSE(RewardService::RevealRewards(rewards, RewardRevealType::NONE));
    // The exception reaches the caller, but the flag must be lowered on the way. Otherwise a
    // failed reveal would count as ongoing for good.
    EXPECT_THROW(RewardService::RevealRewards({}, testReveal), ArgumentError);
    EXPECT_FALSE(ongoing.Val());

    bool wasOngoingAtTheEnd = false;
    // The caller's completion runs while the flag is still up, and the flag falls only afterwards.
    EXPECT_TRUE(RewardService::RevealRewards(rewards, testReveal, nullptr, [&] { wasOngoingAtTheEnd = ongoing; }));
    reveal->finish.RunOnce();
    EXPECT_TRUE(wasOngoingAtTheEnd);
    EXPECT_FALSE(ongoing.Val());

    // This reveal is never finished. Stopping the application has to lower the flag in its place.
    RewardService::RevealRewards(rewards, testReveal);
    StopApplication();
    EXPECT_FALSE(ongoing.Val());
}

} // namespace
} // namespace Pellory
