/*
 * Plays the stages of one story quest in the conversation overlay, with the test as both player
 * and server. Present sets the quest's run to a stage and shows it, a tap then leads to a call,
 * and the rows in the answer tell the overlay where the story goes on. The tests also have answers
 * refused, rewards that can't be shown, choices that are locked or too dear, and stages that
 * vanish. In these cases the overlay has to let go of the screen or pick up the story again, and
 * conversations that wait in the queue come after the rewards.
 */
#include "engine/text/text.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "tests/game/harness/answers.h"
#include "tests/game/story/story_quest_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

constexpr const char* choosePath = "game/quests/choose_choice/";
constexpr const char* completePath = "game/quests/complete_story_quest_stage/";

/// Quest 900 begins with a dialogue, after which the player has a choice. The tests open its other stages directly.
class StoryQuestConversationTest : public WithInterface<StoryQuestScreenTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        AssetManager::LoadScene(SceneTransitionController::NarrativeSceneAddress, LoadSceneMode::Additive);
        // 901 leads to 902. Of the choices there, "Leftovers" is free, "A feast" costs 50 of
        // resource 3 and "A banquet" has a condition that the player doesn't meet. 903 has no
        // choices at all.
        ReceiveQuests(R"("900": {"quest_id": 900, "title": "Party", "active": true, "starting_stage_id": 901})", R"(
            "901": {"quest_id": 900, "stage_id": 901, "stage_type": "DIALOGUE", "success_next_stage_id": 902,
                    "style": {"reward_reveal_type": 100},
                    "conversation_stages": [{"stage_message": "Hungry?"}]},
            "902": {"quest_id": 900, "stage_id": 902, "stage_type": "CHOICE", "description": "What shall we serve?",
                    "style": {"quest_givers": [{"name_text": "Mabel", "3d_address": "Heroes/Mabel/Closeup"},
                                               {"3d_address": "Heroes/Otto/Closeup", "position": "right"}]},
                    "choices": [{"choice_id": 1, "description": "Leftovers", "active": true, "sort_rank": 2},
                                {"choice_id": 2, "description": "A feast", "active": true, "sort_rank": 1,
                                 "costs": [{"reward_type": 2, "reward_id": 3, "amount": 50}]},
                                {"choice_id": 3, "description": "A banquet", "active": true, "sort_rank": 3,
                                 "prerequisites": {"land_states": {"ge": ["1", 605]}}}]},
            "903": {"quest_id": 900, "stage_id": 903, "stage_type": "CHOICE", "description": "No way out"},
            "904": {"quest_id": 900, "stage_id": 904, "stage_type": "DIALOGUE", "style": {"reward_reveal_type": 2},
                    "conversation_stages": [{"stage_message": "What a party!"}]},
            "906": {"quest_id": 900, "stage_id": 906, "stage_type": "CHOICE", "description": "Who plays?", "choices": [
                {"choice_id": 1, "description": "A band", "active": true, "costs": [{"reward_type": 100, "reward_id": 1, "amount": 1}]},
                {"choice_id": 2, "description": "Somebody who knows all the songs that the neighbours have heard once too often",
                 "active": true, "costs": [{"reward_type": 2, "reward_id": 3, "amount": 12500}]}]},
            "905": {"quest_id": 900, "stage_id": 905, "stage_type": "DIALOGUE", "style": {"reward_reveal_type": 1},
                    "conversation_stages": [{"stage_message": "Good night!"}]})");
        // Ten are too few for the feast. A test that wants to pay for it has to deliver more
        // first.
        Receive(R"({"resources": {"3": {"resource_type": 3, "amount": 10}}})");
    }

    // The run has the same number as its quest, 900. It must be received before it is looked up
    // and shown. The two seconds let the text finish, so that a single tap afterwards completes a
    // dialogue.
    void Present(int stageId) {
        ReceiveRun(900, 900, stageId);
        UIStoryQuestService::PresentStoryQuest(Quest(900), Run(900));
        player.Advance(2);
    }

    // This search leaves out inactive components, so a hidden overlay counts as none.
    static bool IsShown() { return static_cast<bool>(SceneManager::FindComponent<ConversationOverlayController>()); }
};

TEST_F(StoryQuestConversationTest, ADialogueCompletesItsStageAndLeadsToTheNext) {
    Present(901);
    player.Tap("Conversation");
    // The call is kept and answered later, so the checks that follow see the overlay while it
    // waits.
    const auto completion = ExpectCall(completePath, {{"quest_instance_id", 900}});
    EXPECT_FALSE(player.Sees("Tap to continue")) << "while the server is asked";
    // An impatient second tap must not complete the stage twice.
    player.Tap("Conversation");
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    // The answer closes stage 901 and points the run to the stage instance 905, which is at stage
    // 902. The overlay goes on from there without being presented again.
    completion.Answer(R"({"collected_rewards": [{"reward_type": 2, "reward_id": 3, "amount": 5}], "story_quests": {
        "instances": {"900": {"instance_id": 900, "quest_id": 900, "stage_instance_id": 905}},
        "stage_instances": {"900": {"instance_id": 900, "quest_instance_id": 900, "stage_id": 901, "result": 2},
                            "905": {"instance_id": 905, "quest_instance_id": 900, "stage_id": 902}}}})");
    player.WaitFor("What shall we serve?");
    player.Advance(2);
    player.SaveScreenshot("story_quest_choice");

    player.Tap("Leftovers");
    const auto choice =
        ExpectCall(choosePath, {{"quest_instance_id", 900}, {"choice_id", 1}, {"complete_stage", true}});
    // One choice is on its way to the server, so the others are closed until the answer comes.
    EXPECT_FALSE(player.CanTap("A feast"));
    // A refusal leaves the overlay open and frees the choices, and the same one can be made again.
    choice.Refuse("The oven is cold");
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("The oven is cold")));
    player.Tap("Leftovers");
    // This time the run itself has a result and an end date and no further stage, so the overlay
    // closes.
    ExpectCall(choosePath, {{"quest_instance_id", 900}, {"choice_id", 1}, {"complete_stage", true}})
        .Answer(R"({"story_quests": {
        "instances": {"900": {"instance_id": 900, "quest_id": 900, "stage_instance_id": 905, "result": 2, "end_date": 5}},
        "stage_instances": {"905": {"instance_id": 905, "quest_instance_id": 900, "stage_id": 902, "result": 2}}}})");
    player.Advance(1);
    EXPECT_FALSE(player.Sees("Leftovers"));
}

TEST_F(StoryQuestConversationTest, WhoeverHurriesTheSpeakerChoosesNoAnswer) {
    ReceiveRun(900, 900, 902);
    UIStoryQuestService::PresentStoryQuest(Quest(900), Run(900));
    // Present would wait for two seconds. Here the question is still being typed, and the answers
    // have their places but can't be tapped yet.
    player.Advance(0.6);
    const auto texts = SceneManager::FindComponents<Text>();
    // The answer is found by its text, since its position is needed before it can be tapped.
    const auto answer = std::ranges::find(texts, "Leftovers", [](const Handle<Text>& each) { return each->GetText(); });
    ASSERT_NE(answer, texts.end());
    const Vector2 place = InputDriver::PointOf((*answer)->Node());
    EXPECT_FALSE(player.CanTap("Leftovers"));
    // Three quick taps hit the place of the answer while the player merely wants the text to
    // hurry. The answer becomes available, but none of these taps may choose it.
    for (int tap = 0; tap < 3; ++tap) {
        player.input.Tap(place);
        player.Advance(0.15);
    }
    EXPECT_TRUE(player.CanTap("Leftovers"));
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(StoryQuestConversationTest, TheNextConversationWaitsUntilTheRewardsHaveBeenSeen) {
    Present(904);
    // This conversation is ready to start as soon as the dialogue ends, so the rewards have to
    // hold it back.
    Receive(R"({"transient_conversations": [{"conversation": {"stages": [{"stage_message": "Anything left?"}]}}]})");
    player.Tap("Conversation");
    ExpectCall(completePath, {{"quest_instance_id", 900}})
        .Answer(R"({"collected_rewards": [{"reward_type": 2, "reward_id": 3, "amount": 5}],
        "story_quests": {"stage_instances": {"900": {"instance_id": 900, "quest_instance_id": 900, "stage_id": 904,
                                                     "result": 2}}}})");
    player.WaitFor("You Got");
    // Three seconds would be enough for the waiting conversation to appear. It has to wait for the
    // tap on "Continue", however long that takes.
    player.Advance(3);
    EXPECT_FALSE(IsShown());
    player.Tap("Continue");
    player.WaitFor("Anything left?");
}

TEST_F(StoryQuestConversationTest, RewardsThatCannotBeShownHoldUpNothing) {
    // The two stages reveal their rewards in different ways, and both are given a reward that has
    // neither an id nor an amount.
    for (const int stageId : {904, 905}) {
        Present(stageId);
        player.Tap("Conversation");
        TakeCall(completePath).Answer(R"({"collected_rewards": [{"reward_type": 100}]})");
        // Takes the run and its stage away, so that the next pass begins with nothing left over.
        ReceiveRows(R"("instances": {"900": null}, "stage_instances": {"900": null})");
        player.Advance(2);
        EXPECT_FALSE(IsShown());
        EXPECT_THAT(log.TakeErrors(), testing::Not(testing::IsEmpty()));
    }
    // If either failure still held the queue, this conversation would never come up.
    Receive(R"({"transient_conversations": [{"conversation": {"stages": [{"stage_message": "Anything left?"}]}}]})");
    player.WaitFor("Anything left?");
}

TEST_F(StoryQuestConversationTest, AfterALostAnswerTheStoryGoesOnWhereTheServerHasIt) {
    Present(901);
    player.Tap("Conversation");
    // The server has already completed the stage, but the client never heard of it and asks once
    // more. The refusal makes it poll for the true state.
    TakeCall(completePath).Refuse("You haven't finished all the tasks yet.");
    log.TakeErrors();
    TakeCall("game/poll/story_quests/").Answer(R"({"story_quests": {
        "instances": {"900": {"instance_id": 900, "quest_id": 900, "stage_instance_id": 905, "row_version": 2}},
        "stage_instances": {"905": {"instance_id": 905, "quest_instance_id": 900, "stage_id": 902}}}})");
    // No run is received here, unlike in Present. The stage comes from the rows of the poll, which
    // point to 902.
    UIStoryQuestService::PresentStoryQuest(Quest(900), Run(900));
    player.WaitFor("What shall we serve?");
}

TEST_F(StoryQuestConversationTest, ACostThatCannotBePaidGivesWayToTheStoreAndComesBack) {
    Present(902);
    // The cost is 50 and the player has 10, so the overlay makes room.
    player.Tap("A feast");
    player.Advance(1);
    EXPECT_FALSE(IsShown());
    player.SaveScreenshot("story_quest_choice_unaffordable");
    CloseAllViews();
    // With 60 the feast can be paid, and the same tap now leads to a call.
    Receive(R"({"resources": {"3": {"resource_type": 3, "amount": 60}}})");
    Present(902);
    player.Tap("A feast");
    ExpectCall(choosePath, {{"quest_instance_id", 900}, {"choice_id", 2}, {"complete_stage", true}}).Drop();
    log.TakeErrors();
}

TEST_F(StoryQuestConversationTest, WhatIsBoughtForAChoiceIsSeenBeforeItComesBack) {
    ReceiveConfig(R"({"store_points_purchases_enabled": true})");
    // The empty first argument leaves quest 900 as it is and just adds a stage to it.
    ReceiveQuests("", R"("907": {"quest_id": 900, "stage_id": 907, "stage_type": "CHOICE", "description": "And then?",
        "choices": [{"choice_id": 1, "description": "Fireworks", "active": true,
                     "costs": [{"reward_type": 1, "reward_id": 1, "amount": 500}]}]})");
    // The product brings 500, exactly what the fireworks cost.
    Receive(R"({"local_products": [{"product_id": "gems", "product_name": "Gems", "reward_reveal_type": 2,
        "reward_descriptions": [{"reward_type": 1, "reward_asset_id": 1, "min_count": 500, "max_count": 500}]}]})");
    RunFrames(6);
    Present(907);
    player.Tap("Fireworks");
    player.Advance(1);
    player.Tap("Free");
    const DictionaryRef answer = Answers::Points(500);
    // The answer raises the balance and also lists what was collected. It is this list that the
    // player gets to see.
    answer["collected_rewards"] = ListRef{DictionaryRef{{"reward_type", 1}, {"reward_id", 1}, {"amount", 500}}};
    TakeCall("game/purchase/buy_local_store_product/").Answer(ToJson(answer));
    player.WaitFor("You Got");
    player.Advance(2);
    EXPECT_FALSE(IsShown());
    player.Tap("Continue");
    // Nothing presents the stage again here. The choice comes back by itself, but not before the
    // purchase has been seen.
    player.WaitFor("And then?");
}

TEST_F(StoryQuestConversationTest, AnUnknownPriceCannotBePaidAndKeepsNobody) {
    Present(906);
    player.SaveScreenshot("story_quest_choice_long");
    // Large costs are shortened: 12500 is shown as 12.5k.
    EXPECT_TRUE(player.Sees("12.5k"));
    // The cost is of a kind that the client can't pay. The overlay closes with an error, and no
    // choice is sent.
    player.Tap("A band");
    player.Advance(2);
    EXPECT_FALSE(IsShown());
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    EXPECT_THAT(log.TakeErrors(), testing::Not(testing::IsEmpty()));
}

TEST_F(StoryQuestConversationTest, AChoiceThatIsLockedGivesWayToTheReason) {
    Present(902);
    player.Tap("A banquet");
    // The reason is shown in place of the overlay, and the server isn't asked.
    player.WaitFor("Locked");
    EXPECT_FALSE(IsShown());
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(StoryQuestConversationTest, AStageThatFailsOrVanishesOrHasNoWayOutLeavesTheScreenFree) {
    Present(902);
    // The stage gets a result while its question is open. The higher row version marks this as
    // newer than what Present has received.
    ReceiveRun(900, 900, 902, {{"result", 3}, {"row_version", 2}});
    player.Advance(1);
    EXPECT_FALSE(IsShown());

    // Removes the failed stage, so that the next one starts afresh.
    ReceiveRows(R"("stage_instances": {"900": null})");
    Present(901);
    // Now the stage vanishes while its dialogue is on the screen. There is nothing left to
    // complete, and the overlay closes without a tap.
    ReceiveRows(R"("stage_instances": {"900": null})");
    player.Advance(1);
    EXPECT_FALSE(IsShown());

    // With no choices to offer, a tap simply ends it, and nothing is reported to the server.
    Present(903);
    player.Tap("Conversation");
    player.Advance(1);
    EXPECT_FALSE(IsShown());
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

} // namespace
} // namespace Pellory
