/*
 * Plays conversations in the narrative scene as a player meets them: JSON from the server enters
 * through Receive, ConversationStore queues it, and the overlay takes it from there. The tests
 * share that one store and the overlay in the scene, and they look at what is on the screen after
 * a while. Tell delivers, Listen lets the text finish, and GoOn taps and listens again. The order
 * matters, because a tap on unfinished text completes it, and only a tap on finished text leads
 * on. Several tests deliver in the middle of a conversation to see what is replaced, what waits
 * and what ends.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"
#include "foundation/ui/rect_transform_extension.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/records/march.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "game/story/scene/conversation_review_controller.h"
#include "runtime/random.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/assets/asset_manager.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

class ConversationOverlayTest : public JourneyTest {
protected:
    void SetUp() override {
        JourneyTest::SetUp();
        // The additive load keeps what JourneyTest has already opened. Overlay() relies on this
        // scene, so nothing may call it earlier.
        AssetManager::LoadScene(SceneTransitionController::NarrativeSceneAddress, LoadSceneMode::Additive);
        RunFrames(2);
    }

    /// Receives a conversation with these stages, which are written as JSON.
    void Tell(const std::string& stages, const std::string& members = "") {
        // The members go in front of "stages", so they must end with a comma: "sort_rank": 2,
        // becomes {"sort_rank": 2, "stages": [...]}. Empty stages give a conversation with an
        // empty list.
        Receive(R"({"transient_conversations": [{"conversation": {)" + members + R"("stages": [)" + stages + "]}}]}");
    }

    /// Waits until the text is complete, or the conversation is over.
    void Listen() { player.Advance(2); }
    // Expects finished text. One tap then leads to the next stage, or out of the conversation
    // after the last one. While text is still being typed, the same tap would merely complete it,
    // and the test would fall one stage behind.
    void GoOn() {
        player.Tap("Conversation");
        Listen();
    }

    static ConversationOverlayController& Overlay() {
        // The overlay's node is inactive while nobody speaks, so the search has to include
        // inactive ones. IsShown could not answer "no" otherwise.
        return *SceneManager::FindComponent<ConversationOverlayController>(Inactive::Include);
    }
    static bool IsShown() { return Overlay().Node().IsActiveInHierarchy(); }
    static ConversationStore& Store() { return ConversationStore::Instance(); }
};

TEST_F(ConversationOverlayTest, TwoHeroesTakeTurns) {
    EXPECT_FALSE(IsShown());
    // {username} is replaced by the player's name, {nowhere} has no value and stays as it is
    // written, and the bold tags are not part of the words that the player sees. The mood is JSON
    // within a JSON string, hence the escaped quotes.
    Tell(R"({"character_name": "Mabel", "character_asset": "Heroes/Mabel/Closeup",
             "stage_message": "Hello {username} of {nowhere}. This is <b>our</b> door!"},
            {"character_name": "Otto", "character_asset": "Heroes/Otto/Closeup", "stage_message": "And our dust.",
             "on_right": true, "style": {"mood_data": "[{\"command\": {\"animation\": {\"type\": 6}}}]"}})");
    // The conversation has no text yet, so this tap has nothing to skip.
    Overlay().OnConversationClicked();
    // Stops at the first frame in which the conversation runs, so the next tap falls on its very
    // beginning. A tap that early must not complete the text.
    while (!Overlay().isConversationRunning)
        RunFrames();
    player.input.Tap(Vector2{375, 667});
    EXPECT_FALSE(player.Sees("Tap to continue")) << "the tap was meant for something else";
    player.WaitFor("Hello Tester of {nowhere}. This is our door!");
    EXPECT_FALSE(player.Sees("Tap to continue")) << "while the text is typed";
    // The text is still being typed, so this tap completes it and brings up the prompt. The tap in
    // the loop below is the one that leads to Otto.
    player.Tap("Conversation");
    EXPECT_TRUE(player.Sees("Tap to continue"));
    player.SaveScreenshot("conversation_left");
    const auto shade =
        Overlay().Node().Find("Conversation Canvas/Safe Area/Area/Bubbles/Shade")->GetComponent<CanvasGroup>();
    const float strength = shade->Alpha();
    // The tap is the loop's first step and happens once. The shade is then compared in each frame
    // until Otto appears, and compared exactly, so even a brief flicker between the two speakers
    // is caught.
    for (player.Tap("Conversation"); !player.Sees("Otto"); RunFrames())
        ASSERT_EQ(shade->Alpha(), strength) << "it belongs to the conversation, not to who speaks";
    Listen();
    EXPECT_FALSE(player.Sees("Mabel"));
    player.SaveScreenshot("conversation_right");
    GoOn();
    EXPECT_FALSE(IsShown());
    // A transient conversation leaves the store when it has been heard, without any word from the
    // server.
    EXPECT_TRUE(Store().transientConversations.IsEmpty());
}

TEST_F(ConversationOverlayTest, WhatIsAmissCostsNoMoreThanItself) {
    // A conversation without stages is over before anything is shown.
    Tell("");
    Listen();
    EXPECT_FALSE(IsShown());

    // Each stage has its own trouble: a mood of an unknown type, no message, a hero and a style
    // that don't exist, and an asset that is no hero. None of them may keep the later stages from
    // being heard.
    Tell(R"({"stage_message": "From nowhere", "style": {"mood_data": "[{\"type\": \"Never\"}]"}},
            {"stage_message": "", "on_right": true},
            {"character_asset": "Heroes/Nobody/Closeup", "style_asset": "Story/NoBubble", "stage_message": "A ghost"},
            {"character_asset": "Story/ConversationBubble", "stage_message": "A bubble"})");
    Listen();
    EXPECT_TRUE(player.Sees("From nowhere"));
    // Two taps are needed to get to the ghost. The stage with the empty message isn't skipped, it
    // takes a tap of its own.
    GoOn();
    GoOn();
    EXPECT_TRUE(player.Sees("A ghost"));
    GoOn();
    EXPECT_TRUE(player.Sees("A bubble"));
    GoOn();
    EXPECT_FALSE(IsShown());
    log.TakeErrors();
}

/// A conversation from a newer server, which this client can't show.
class IncomprehensibleConversation final : public AbstractConversationInstanceAdapter {
public:
    // Lower ranks are heard first, so this one would stand ahead of any conversation whose rank is
    // 0 or more.
    int GetSortRank() const override { return -1; }
    std::string GetConversationName() const override { return {}; }
    const Stages& GetStageAdapters() override { return stages; }
    // Fails at the moment when the overlay asks for the conversation's data. The overlay has to
    // catch this, log it and still complete the conversation.
    void PopulateWidgetData(const DictionaryRef&) override { throw ArgumentError("What?"); }
    // Without the removal, the conversation would stay at the head of the queue and block those
    // behind it. The test keeps no reference to this object, so nothing in it may be used after
    // the removal.
    void PostComplete(const Handle<Component>&) override {
        ConversationStore::Instance().conversationsByPriority.Remove(this);
    }

private:
    // One blank stage gives the overlay something to begin, so that the failure comes from
    // PopulateWidgetData and not from an empty list.
    Stages stages{New<ConversationStageAdapter>(New<ConversationStage>())};
};

TEST_F(ConversationOverlayTest, OneThatCannotBeUnderstoodGivesWayToTheNext) {
    Store().conversationsByPriority.Add(New<IncomprehensibleConversation>());
    Listen();
    EXPECT_FALSE(IsShown());
    // Exactly one error: the broken conversation is given up after its first failure and not tried
    // again in later frames.
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("What?")));
    Tell(R"({"stage_message": "As I was saying"})");
    Listen();
    EXPECT_TRUE(player.Sees("As I was saying"));
}

TEST_F(ConversationOverlayTest, ABubbleFitsInAllNinePlaces) {
    const char* rows[] = {"bottom", "center", "top"};
    const char* columns[] = {"left", "middle", "right"};
    std::string stages;
    // Each message is the name of its own alignment, such as "bottom_left", so that the bubble can
    // later be found by its text. Doubled braces in the format stand for literal ones.
    for (const std::string row : rows) {
        for (const std::string column : columns)
            stages += Format(R"({0}{{"stage_message": "{1}_{2}", "style": {{"bubble_alignment": "{1}_{2}"}}}})",
                             stages.empty() ? "" : ",", row, column);
    }
    Tell(stages);
    const Rect screen{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    // The stages were written row by row, so place / 3 is the row and place % 3 the column. Place
    // 5, for example, is rows[1] and columns[2], which is "center_right".
    for (int place = 0; place < 9; ++place) {
        Listen();
        const SceneNode& message = JourneyDriver::Find(Format("{0}_{1}", rows[place / 3], columns[place % 3]));
        const Rect bubble = RectTransformExtension::GetWorldRect(*RectTransform::Of(*message.Parent()));
        SCOPED_TRACE(message.GetComponent<Text>()->GetText());
        // A rectangle equals its intersection with the screen only if no part of it sticks out.
        EXPECT_EQ(screen.Intersection(bubble), bubble);
        // The centre must lie in the right third of the height, counted from the bottom. A centre
        // at half the height gives 1.5, which is cut to 1, the middle row.
        EXPECT_EQ(static_cast<int>(3 * bubble.Center().y / screen.height), place / 3);
        // Columns differ by a small shift and not by thirds: the centre is 31 to the left of the
        // screen's centre, on it, or 31 to the right, give or take 1.
        EXPECT_NEAR(bubble.Center().x - screen.Center().x, (place % 3 - 1) * 31, 1);
        player.Tap("Conversation");
    }
}

TEST_F(ConversationOverlayTest, OneThatIsOfferedAgainPlaysOnAndOneThatIsWithdrawnEnds) {
    // The offer has the id 5 and the conversation within it the id 7. It is the 7 that is reported
    // when the conversation has been heard.
    const std::string offer =
        R"({"id": 5, "conversation": {"id": 7, "stages": [{"stage_message": "First"}, {"stage_message": "Second"}]}})";
    Receive(R"({"conversations": [)" + offer + "]}");
    Listen();
    GoOn();
    // The same offer arrives during the second stage. Starting over would bring back "First".
    Receive(R"({"conversations": [)" + offer + "]}");
    Listen();
    EXPECT_TRUE(player.Sees("Second"));
    GoOn();
    // The report is taken but never answered, so the next delivery comes while the server still
    // counts the conversation as unheard.
    const auto report = ExpectCall("game/conversation/complete_conversation/", {{"conversation_id", 7}});
    Receive(R"({"conversations": [)" + offer + "]}");
    Listen();
    EXPECT_FALSE(IsShown()) << "it has been heard, whatever the server says";

    Receive(R"({"conversations": [{"conversation": {"id": 8, "stages": [{"stage_message": "Never mind"}]}}]})");
    Listen();
    // An empty list withdraws the conversation while it is on the screen, and no tap is needed to
    // end it.
    Receive(R"({"conversations": []})");
    Listen();
    EXPECT_FALSE(IsShown());
}

TEST_F(ConversationOverlayTest, OneThatHasNotBegunIsSaidAsTheServerHasItByNow) {
    // The ids stay the same in each delivery, so each one is a newer state of the same
    // conversation and not another one.
    const auto offer = [this](const std::string& messages) {
        Receive(R"({"conversations": [{"id": 5, "conversation": {"id": 7, "stages": [)" + messages + "]}}]}");
    };
    Overlay().PauseConversation();
    // Each delivery lacks the first message of the one before. If an outdated state were played,
    // the player would see "Done" or "Being done" first.
    offer(R"({"stage_message": "Done"}, {"stage_message": "Being done"}, {"stage_message": "To be done"})");
    offer(R"({"stage_message": "Being done"}, {"stage_message": "To be done"})");
    Overlay().ResumeConversation();
    // The conversation is about to begin, and its pictures are loading. It must still be replaced by this newer one.
    offer(R"({"stage_message": "To be done"})");
    Listen();
    EXPECT_TRUE(player.Sees("To be done"));
    // Replacing a state that has not been heard must not count as completing it. The report comes
    // after the tap below.
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty()) << "nobody has heard it to its end";
    GoOn();
    ExpectCall("game/conversation/complete_conversation/", {{"conversation_id", 7}});
}

TEST_F(ConversationOverlayTest, OthersWaitForTheirTurnTheirCategoryAndTheEndOfAPause) {
    Overlay().PauseConversation();
    Tell(R"({"stage_message": "Later"})", R"("sort_rank": 2, )");
    Listen();
    EXPECT_FALSE(IsShown());
    Overlay().ResumeConversation();
    Listen();
    // All three arrive while "Later" is on the screen. None interrupts it, not even "Urgent" with
    // its better rank. The raid conversation names no rank and still goes before rank 1, and the
    // last one stays in the queue until its category is active.
    Receive(R"({"raid_conversations": [{"conversation": {"stages": [{"stage_message": "To arms"}]}}]})");
    Tell(R"({"stage_message": "Urgent"})", R"("sort_rank": 1, )");
    Tell(R"({"stage_message": "At the store"})", R"("trigger_mode": "MANUAL", "trigger_category": "STORE", )");
    Listen();
    EXPECT_TRUE(player.Sees("Later"));
    GoOn();
    EXPECT_TRUE(player.Sees("To arms"));
    GoOn();
    EXPECT_TRUE(player.Sees("Urgent"));
    GoOn();
    EXPECT_FALSE(IsShown());
    Overlay().AddActiveTriggerCategory(Conversation::TriggerCategory::STORE);
    Listen();
    EXPECT_TRUE(player.Sees("At the store"));
    GoOn();

    // With the category NONE, a manual conversation waits until no view is open and the player has
    // left the screen alone for a while.
    constexpr const char* whenThePlayerRests = R"("trigger_mode": "MANUAL", "trigger_category": "NONE", )";
    Present({"Hud/SettingsDialog", "dialog"});
    Tell(R"({"stage_message": "By the way"})", whenThePlayerRests);
    Listen();
    EXPECT_FALSE(IsShown()) << "something is open";
    CloseAllViews();
    constexpr Vector2 somewhere{375, 700};
    // The finger stays down for four seconds. A press that lasts counts as activity all the time,
    // not just when it begins.
    player.input.Press(somewhere);
    player.Advance(4);
    EXPECT_FALSE(IsShown()) << "the player is busy";
    player.input.Release(somewhere);
    player.WaitFor("By the way");
    Listen();
    GoOn();
    Tell(R"({"stage_message": "One more thing"})", whenThePlayerRests);
    // GoOn has already let two seconds pass since its tap. One more is still too soon.
    player.Advance(1);
    EXPECT_FALSE(IsShown()) << "the answer to a tap comes at once";
    player.WaitFor("One more thing");
}

TEST_F(ConversationOverlayTest, NobodyTalksOverAHerosArrival) {
    const Ref<RecordingRealmScene> city = New<RecordingRealmScene>();
    player.Advance(3);
    const auto march = New<March>();
    // The march is under way for six seconds, and the check comes after four of them. Without a
    // march, the conversation would have begun by then, as nothing else is going on.
    march->arrivalTime = Now() + 6;
    RealmStore::Instance().userMarches.Set({1, 1}, march);
    Tell(R"({"stage_message": "By the way"})", R"("trigger_mode": "MANUAL", "trigger_category": "NONE", )");
    player.Advance(4);
    EXPECT_FALSE(IsShown());
    RealmStore::Instance().userMarches.Clear();
    player.WaitFor("By the way");
}

TEST_F(ConversationOverlayTest, TapsAndDeliveriesAtAnyMomentNeverLeaveItStuck) {
    // The fixed seed gives the same dice again in each run, so a failure can be repeated.
    Random dice(7);
    const std::vector<std::string> heroes{"Mabel", "Otto", "Juniper", "Nobody"};
    const auto line = [&] {
        // The upper bound of Range is excluded for integers: Range(0, 4) picks one of the four
        // heroes, and Range(0, 2) is 0 or 1. "Nobody" has no picture, so failed loads are part of
        // the mixture.
        return Format(R"({{"character_asset": "Heroes/{0}/Closeup", "stage_message": "Well, well.", "on_right": {1},
                          "style": {{"hide_character_on_completion": {2}}}}})",
                      heroes[dice.Range(0, 4)], dice.Range(0, 2) ? "true" : "false",
                      dice.Range(0, 2) ? "true" : "false");
    };
    for (int step = 0; step < 150; ++step) {
        // Of the 20 values, 0 to 2 deliver or withdraw something, 3 to 9 tap, and the other ten
        // just let time pass. Raid ids come from 0 to 2, so the same id is often offered again
        // with other stages.
        const int roll = dice.Range(0, 20);
        if (roll == 0)
            Tell(line() + "," + line());
        else if (roll == 1)
            Receive(Format(
                R"({{"raid_conversations": [{{"id": {0}, "conversation": {{"id": {0}, "stages": [{1}, {2}]}}}}]}})",
                dice.Range(0, 3), line(), line()));
        else if (roll == 2)
            Receive(R"({"raid_conversations": []})");
        else if (roll < 10)
            player.input.Tap({300, 300});
        // Uneven steps of up to 0.3 seconds put taps and deliveries in the middle of typing,
        // loading and fading.
        player.Advance(dice.Range(0.f, 0.3f));
    }
    // The limit turns a conversation that is stuck into a failed check below, where the test would
    // otherwise never end.
    for (int taps = 0; IsShown() && taps < 100; ++taps)
        GoOn();
    EXPECT_FALSE(IsShown());
    EXPECT_THAT(log.TakeErrors(), testing::Each(HasSubstr("Heroes/Nobody/Closeup")));
}

TEST_F(ConversationOverlayTest, AReviewStoryAsksAndRunsTheChosenAction) {
    const auto& stories = *SceneManager::FindComponent<ConversationReviewController>();
    const std::tuple<ReviewStoryType, const char*, bool> answers[] = {
        {ReviewStoryType::Intro, "Yes, I love it!", true},
        {ReviewStoryType::Store, "Maybe later", false},
        {ReviewStoryType::Help, "Yes, here goes", true},
    };
    for (const auto& [type, answer, confirms] : answers) {
        Spy confirmed;
        Spy cancelled;
        stories.ShowReviewStory(type, confirmed.Observer(), cancelled.Observer());
        Listen();
        GoOn();
        EXPECT_TRUE(IsShown()) << "only an answer ends it";
        player.SaveScreenshot("review_story_" + EnumName(type));
        player.Tap(answer);
        Listen();
        EXPECT_FALSE(IsShown());
        // The flag is compared as a number: true asks for exactly one call, false for none. The
        // other spy must see the opposite.
        EXPECT_EQ(confirmed.TakeCount(), confirms);
        EXPECT_EQ(cancelled.TakeCount(), !confirms);
    }
    // 3 is none of the story types, so no story is found. The empty callbacks are never needed.
    stories.ShowReviewStory(static_cast<ReviewStoryType>(3), {}, {});
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Can't find story type 3")));
}

} // namespace
} // namespace Pellory
