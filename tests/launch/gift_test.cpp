/*
 * Sends gifts from three neighbours to the player and answers them in the inbox. The gifts are
 * made on the server; the test waits until the client's `GiftStateStore` has all of them before it
 * opens the dialog. One is accepted, one rejected, and the remaining one is left for "Accept All".
 */
#include "game/groups/model/gift_state_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001, willow = 900002;

class GiftLaunch : public LaunchTest {
protected:
    // Sends items only, as reward type 3. A piece of furniture goes as type 4 and also names its
    // instance, so it is sent directly below.
    void Send(int neighbour, int itemId, int amount, std::string_view message) {
        server.Perform(
            neighbour, "game/gift/send_gift_request/",
            {{"to_user_id", 1}, {"reward_type", 3}, {"reward_id", itemId}, {"amount", amount}, {"message", message}});
    }
};

TEST_F(GiftLaunch, GiftsAreSeenAcceptedRejectedAndRemembered) {
    StartNewGame({.livingRoom = 3});
    server.Perform(900007, "game/gift/send_gift_request/",
                   {{"to_user_id", 1},
                    {"reward_type", 4},
                    {"reward_id", 2002},
                    {"reward_instance_id", 16},
                    {"amount", 1},
                    {"message", "It takes up half my room, and you have the space."}});
    Send(hazel, 101, 3, "For when you are in a hurry.");
    // Markup, a word too long for a line and an emoji put the layout of the message to the test.
    Send(willow, 101, 1, "<b>Thanks</b> for everything, andthisisoneverylongwordthathasnoplacewhereitcouldbebroken 🎉");
    Await([] { return GiftStateStore::Instance().pendingGifts.Count() == 3; });
    player.Tap("Menu");
    player.Tap("Gifts");
    player.WaitFor("Hazel");
    player.SaveScreenshot("gifts_inbox");

    player.Tap("Gifted Piece");
    player.WaitForView("Equipment/FurnitureInfo");
    player.SaveScreenshot("gifts_piece");
    player.PressBack();

    player.TapInCell("Hazel", "Avatar");
    player.WaitFor("Soup at six. Bring a spoon!");
    player.PressBack();
    player.TapInCell("Hazel", "Accept");
    Await([&] { return !player.Sees("Hazel"); });
    player.TapInCell("Willow", "Reject");
    Await([&] { return !player.Sees("Willow"); });
    // Only the furniture from 900007 is left by now.
    player.Tap("Accept All");
    player.WaitFor("No gifts are waiting for you.");
    player.Tap("Gift History");
    player.WaitFor("Hazel");
    player.SaveScreenshot("gifts_history");
}

} // namespace
} // namespace Pellory
