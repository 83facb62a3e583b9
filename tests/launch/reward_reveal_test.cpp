/*
 * The test opens the same chest three times and leaves it in three ways: by watching each reveal,
 * by tapping quickly, and by going back. A counter in the fixture records how often the service
 * reports completion, which must happen once per chest.
 */
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_service.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using enum RewardType;

class RewardRevealLaunch : public LaunchTest {
protected:
    void OpenChest() {
        // Starts counting afresh for each chest, so each expectation below is about the latest
        // one.
        completions = 0;
        RewardService::RevealRewards({New<Reward>(RESOURCE, 1, 500), New<Reward>(RESOURCE, 2, 250),
                                      New<Reward>(EQUIPMENT, 2001, 1), New<Reward>(PREMIUM, 1, 25),
                                      New<Reward>(HERO_SHARD, 1, 5), New<Reward>(HERO_SHARD, 2, 10),
                                      New<Reward>(HERO_SHARD, 3, 10), New<Reward>(HERO_SHARD, 4, 6)},
                                     RewardRevealType::CHEST_OPENING, nullptr, [this] { ++completions; });
        player.WaitForView("Inventory/MultiRewardReveal");
    }
    // Taps a fixed point of the screen instead of a label, since the labels change from one reveal
    // to the next.
    void Tap() { player.input.Tap(Vector2{375, 330}); }
    bool IsAtSummary() const { return player.Sees("You Got"); }

    int completions = 0;
};

TEST_F(RewardRevealLaunch, AChestIsWatchedThenSkippedThenLeft) {
    StartNewGame();
    // With these shards, the chest leads to four different reveals: more shards of Mabel, a duplicate of Otto, Juniper
    // as a complete hero, and the last missing shards of Wren.
    server.ChangePlayer(R"({"user_heroes": {"1": {"shards": 35}, "2": {"shards": 20}, "4": {"shards": 10}},
                            "resources": {"1": {"amount": 900}, "2": {"amount": 900}}, "bank_account": {"points": 60}})");
    Play(1);

    OpenChest();
    const std::pair<const char*, const char*> steps[] = {
        {"×500", "cards"},
        {"Single Bed", "furniture"},
        {"×25", "single"},
        {"25/20", "shards"},
        {"10/20", "duplicate"},
        {"Club Champion", "completed_hero"},
        {"Street Busker", "whole_hero"},
    };
    // The eight rewards are checked at seven stops, in the order of the table. Waiting for the
    // text before tapping keeps the taps in step with the reveals.
    for (const auto& [text, name] : steps) {
        player.WaitFor(text);
        Play(1.5);
        player.SaveScreenshot(std::string("reveal_") + name);
        Tap();
        Play(0.5);
    }
    EXPECT_TRUE(IsAtSummary());
    player.SaveScreenshot("reveal_summary");
    // The summary alone doesn't complete the reveal. Only "Continue" does.
    EXPECT_EQ(completions, 0);
    player.Tap("Continue");
    EXPECT_EQ(completions, 1);

    OpenChest();
    // Stops after 60 taps, about six seconds of play, so that a chest which never reaches its
    // summary fails instead of hanging.
    for (int taps = 0; !IsAtSummary() && taps < 60; ++taps) {
        Tap();
        Play(0.1);
    }
    player.Tap("Continue");
    EXPECT_EQ(completions, 1);

    OpenChest();
    Tap();
    Play(1);
    // Going back in the middle of the reveals must complete the chest too, and leave the menu
    // within reach.
    player.PressBack();
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(player.CanTap("Menu"));
}

} // namespace
} // namespace Pellory
