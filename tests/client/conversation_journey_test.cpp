/*
 * Plays a conversation that the server offers from its first line to its last. While it lasts, the
 * back button must not bring up the question about leaving the game, and a list that the server
 * sends again must not disturb it.
 */
#include "game/story/model/conversations/conversation_store.h"
#include "localserver/story/conversations.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

constexpr const char* completePath = "game/conversation/complete_conversation/";

class ConversationJourney : public LaunchTest {};

TEST_F(ConversationJourney, TheNeighboursCallAndAreHeardToTheEnd) {
    StartNewGame();
    server.WithState([](LocalServer::State& state) { LocalServer::OfferConversation({state, 1}, 1); });
    AwaitText("The whole lane is talking");
    player.Advance(3);
    player.SaveScreenshot("conversation_over_the_home");
    player.PressBack();
    EXPECT_FALSE(player.Sees("Leave Game?"));

    player.Tap("Conversation");
    AwaitText("I was nowhere near it");
    // The same list again.
    server.WithState([](LocalServer::State& state) {
        LocalServer::Player(state, 1)["conversations"].AsList()[0].AsDictionary()["note"] = 1;
    });
    Play(1);
    EXPECT_TRUE(player.Sees("Wren"));
    // Taps until the store is empty, however many lines are left. Taps beyond the last line must
    // not report the end twice.
    while (!ConversationStore::Instance().userConversations.IsEmpty())
        player.Tap("Conversation");
    EXPECT_EQ(CountRequests(completePath), 1);
    Await([&] { return !player.Sees("Conversation"); });
    player.PressBack();
    player.WaitFor("Leave Game?");
}

} // namespace
} // namespace Pellory
