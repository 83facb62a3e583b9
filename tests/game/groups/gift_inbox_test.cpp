/*
 * Drives the gift inbox through a simulated player and scripted server answers. A test delivers
 * gifts or a bare total, opens the dialog, then taps and answers the calls that follow. Whether
 * more gifts are offered depends on how the gifts held compare with the total last announced, so
 * each answer has to carry a fitting total.
 */
#include "runtime/json.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class GiftInboxTest : public JourneyTest {
protected:
    // The request date lies id seconds in the past, so a higher id means an older gift. The
    // message is the id as text, which makes a single gift recognisable on screen.
    static DictionaryRef Gift(int id, int rewardType, int rewardId, int amount) {
        return {{"gift_id", id},         {"user_id", 7},     {"to_user_id", 1},       {"reward_type", rewardType},
                {"reward_id", rewardId}, {"amount", amount}, {"message", ToText(id)}, {"request_date", Now() - id},
                {"status", "PENDING"}};
    }

    // The total is independent of the range: Gifts(1, 50, 120) holds 50 gifts but announces 120.
    static std::string Gifts(int first, int last, int total, std::string_view state = "pending") {
        const DictionaryRef gifts;
        for (int id = first; id <= last; ++id)
            gifts[ToText(id)] = Gift(id, 3, 101, 10);
        return Json::Write(DictionaryRef{{Format("{0}_gifts", state), gifts}, {Format("num_{0}_gifts", state), total}});
    }

    void OpenGifts() { Present({"Social/GiftInboxDialog", "dialog"}); }
    SentCall ExpectPage(int offset) {
        return ExpectCall("game/gift/get_pending_gifts/", {{"offset", offset}, {"limit", 50}});
    }
};

TEST_F(GiftInboxTest, GiftsComeFiftyAtATime) {
    Receive(Gifts(1, 50, 120));
    OpenGifts();
    // The first 50 gifts are already held, so paging starts at offset 50. The round at offset 100
    // brings gifts 101 to 120, because min(150, 120) is 120.
    for (const int offset : {50, 100}) {
        player.Scroll("Gift List", 30000);
        player.Tap("Load More");
        ExpectPage(offset).Answer(Gifts(offset + 1, std::min(offset + 50, 120), 120));
    }
    player.Scroll("Gift List", 30000);
    EXPECT_TRUE(player.Sees("120"));
    EXPECT_FALSE(player.Sees("Load More"));

    const auto expectHistory = [&](int offset) {
        return ExpectCall("game/gift/get_gift_history/", {{"offset", offset}, {"limit", 50}});
    };
    player.Tap("Gift History");
    expectHistory(0).Answer(Gifts(1, 50, 60, "confirmed"));
    player.Scroll("Loading...", 30000);
    player.Tap("Load More");
    expectHistory(50).Answer(Gifts(51, 60, 60, "confirmed"));
    player.Scroll("Loading...", 30000);
    EXPECT_FALSE(player.Sees("Load More"));
}

TEST_F(GiftInboxTest, APageThatBringsNothingIsNotAskedForAgain) {
    Receive(R"({"num_pending_gifts": 2})");
    OpenGifts();
    ExpectPage(0).Answer(R"({"pending_gifts": {}, "num_pending_gifts": 1})");
    player.Settle();
    // One gift is still announced but none came. Asking again unprompted could go on without end,
    // so the next call waits for a tap and still uses offset 0.
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/gift/get_pending_gifts/")));
    player.Tap("Load More");
    ExpectPage(0).Refuse("Try later");
    player.WaitFor("Try later");
    player.Tap("Retry");
    ExpectPage(0).Answer(Gifts(1, 1, 1));
    EXPECT_TRUE(player.Sees("Accept"));
}

TEST_F(GiftInboxTest, AGiftThatTheTablesLackIsAcceptedWithTheOthers) {
    const DictionaryRef gifts{{"1", Gift(1, 4, 987654, 1)},
                              {"2", Gift(2, 3, 987654, 2)},
                              {"3", Gift(3, 98765, 1, 1)},
                              {"4", Gift(4, 3, 101, 10)}};
    Receive({{"pending_gifts", gifts}, {"num_pending_gifts", 4}});
    OpenGifts();
    // The sender's preview comes back as null, so the name stays at its loading text. Accepting
    // must work regardless.
    TakeCall("game/user/get_user_previews/").Answer(R"({"user_previews": {"7": null}})");
    EXPECT_TRUE(player.Sees("Loading..."));
    player.Tap("Accept All");
    ExpectCall("game/gift/accept_gifts/", {{"gift_ids", ListRef{1, 2, 3, 4}}})
        .Answer(R"({"pending_gifts": {"1": null, "2": null, "3": null, "4": null}, "num_pending_gifts": 0})");
    player.WaitFor("No gifts are waiting for you.");
}

} // namespace
} // namespace Pellory
