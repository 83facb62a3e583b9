/*
 * Checks that conversations reach the player whole and are completed once, whatever interrupts
 * them, and that an answer which costs resources can be chosen only when they suffice. The tests
 * offer conversations or start a story in the server's state, then tap through the lines as a
 * player would. They also look into the client's conversation store and sound engine for what the
 * screen alone doesn't tell.
 */
#include "engine/frame/frame_loop.h"
#include "engine/sound/sound_engine.h"
#include "engine/sound/sound_instance.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/scene/conversation_review_controller.h"
#include "localserver/core/world.h"
#include "localserver/story/conversations.h"
#include "localserver/story/quest_run.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

class ConversationLaunch : public LaunchTest {
protected:
    // Offers the conversation to user 1, the player. The client isn't told directly; it hears of
    // it from the server.
    void Offer(int conversationId) {
        server.WithState(
            [=](LocalServer::State& state) { LocalServer::OfferConversation({state, 1}, conversationId); });
    }

    /// Makes the server send the list of conversations again, by adding a member to one of them.
    void DeliverAgain() {
        // The list must hold at least one conversation, because its first entry is the one
        // changed. The second of play gives the new list time to reach the client.
        server.WithState([](LocalServer::State& state) {
            LocalServer::ListAt(LocalServer::Player(state, 1).Saved(), "conversations")[0].AsDictionary()["note"] = 1;
        });
        Play(1);
    }

    /// Starts the first story at the stage that asks the player a question.
    void AskWhatToServe() {
        // Works on a clone, so that the changed starting stage doesn't end up in the row that the
        // world keeps for this story.
        server.WithState([](LocalServer::State& state) {
            const DictionaryRef story = LocalServer::World::RequireRow("story_quests", 1).AsDictionary().Clone();
            story["starting_stage_id"] = 103;
            LocalServer::QuestRun::Start({state, 1}, story);
        });
    }

    // Tells voices from other sounds by the path of their event, and counts only instances that
    // are audible now.
    static bool IsVoiceHeard() {
        return std::ranges::any_of(SoundEngine::AudibleInstances(), [](const Ref<SoundInstance>& sound) {
            return sound->GetEvent().path.starts_with("event:/voices/");
        });
    }
};

TEST_F(ConversationLaunch, TheNeighboursAreHeardToTheEndWhateverComesBetween) {
    StartNewGame();
    player.Tap("Menu");
    Offer(1);
    // Offered while the menu is open, the conversation has to hold back until the menu is closed.
    Play(2);
    EXPECT_FALSE(player.Sees("Conversation")) << "it waits until nothing is open";
    player.PressBack();
    AwaitText("The whole lane is talking");
    Await(IsVoiceHeard);
    Play(3);
    EXPECT_FALSE(IsVoiceHeard());
    player.SaveScreenshot("conversation_over_the_home");
    // Going back must not dismiss a conversation, so the store behind it stays out of reach.
    player.PressBack();
    EXPECT_FALSE(player.CanTap("Store"));

    server.Inject("game/auth/resume_connection/", Fault::Refuse("Your session has expired.", 401));
    // Pausing and resuming the frame loop makes the client resume its connection, which runs into
    // the refusal injected above.
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    player.WaitFor("Re-Login");
    player.SaveScreenshot("conversation_beneath_a_notice");
    player.Tap("Re-Login");
    AwaitGame();
    log.TakeErrors();

    // After the new login the conversation is there again from its opening line, as it wasn't
    // finished.
    AwaitText("The whole lane is talking");
    while (!player.Sees("Otto"))
        player.Tap("Conversation");
    // Getting the same list again must not throw the player back to the start: Otto's line has to
    // stay.
    DeliverAgain();
    EXPECT_TRUE(player.Sees("Otto"));
    // Taps on until the client's store holds no conversation. However many taps that takes, the
    // server must be told of the completion just once.
    while (!ConversationStore::Instance().userConversations.IsEmpty())
        player.Tap("Conversation");
    EXPECT_EQ(CountRequests("game/conversation/complete_conversation/"), 1);
    Await([&] { return !player.Sees("Conversation"); });
    player.PressBack();
    player.WaitFor("Leave Game?");
}

TEST_F(ConversationLaunch, AFeastMustWaitUntilItCanBePaidFor) {
    StartNewGame();
    server.ChangePlayer(R"({"resources": {"2": {"amount": 10}}})");
    AskWhatToServe();
    player.WaitFor("Listen");
    player.Tap("Listen");
    AwaitText("What shall we serve?");
    while (!player.CanTap("A proper feast!"))
        player.Tap("Conversation");
    player.SaveScreenshot("conversation_choice");
    player.Tap("A proper feast!");
    AwaitText("Not Enough");
    player.SaveScreenshot("conversation_choice_unaffordable");
    player.PressBack();

    // The refused choice left the conversation unfinished, so it is listened to again. This time
    // the feast takes 100 from 300, which leaves the 200 awaited below; the 10 held before
    // couldn't cover it.
    server.ChangePlayer(R"({"resources": {"2": {"amount": 300}}})");
    player.WaitFor("Listen");
    player.Tap("Listen");
    while (!player.CanTap("A proper feast!"))
        player.Tap("Conversation");
    player.Tap("A proper feast!");
    Await([&] { return server.Saved("resources.2.amount") == Value(200); });
    Play(3);
    player.SaveScreenshot("conversation_after_the_choice");

    // Starts another conversation. The answers that the player can choose there must replace those of the story.
    ConversationReviewController::Instance().ShowReviewStory(ReviewStoryType::Intro, {}, {});
    while (!player.CanTap("Continue"))
        player.Tap("Conversation");
    player.Tap("Continue");
    Await([&] { return player.CanTap("Not really"); });
}

} // namespace
} // namespace Pellory
