/*
 * Checks the conversation store by its data alone, with no overlay: JSON is received, and the
 * tests then read the shared queue of adapters and the answers that these give. They play the
 * overlay's part themselves by calling PostComplete. What happens then depends on the source of
 * the conversation, which may end at once, wait for the server or call back.
 */
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/conversations/mini_game_conversation.h"
#include "tests/game/harness/game_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ConversationStoreTest : public GameTest {
protected:
    static ConversationStore& Store() { return ConversationStore::Instance(); }

    static std::vector<std::string> Queue() {
        std::vector<std::string> names;
        for (const auto& adapter : Store().conversationsByPriority)
            names.push_back(adapter->GetConversationName());
        return names;
    }
};

TEST_F(ConversationStoreTest, EachSourceIsQueuedByPriorityAndEndsInItsOwnWay) {
    // Rank comes before name, so Alpha with rank 5 is last. The offer 12 holds no conversation and
    // never gets into the queue.
    const char* delivery = R"({
        "conversations": [{"id": 11, "conversation": {"id": 4, "conversation_name": "beta", "sort_rank": 2}}, {"id": 12}],
        "transient_conversations": [{"conversation": {"conversation_name": "Zeta", "sort_rank": 2}}],
        "raid_conversations": [{"conversation": {"conversation_name": "Alpha", "sort_rank": 5}}]})";
    ReceiveGameState(delivery);
    // The second delivery replaces the user's and the raid's conversations but adds to the
    // transient ones, so Zeta is there twice. Neither null nor an empty transient list takes
    // anything away afterwards.
    Receive(delivery);
    Receive(R"({"conversations": null, "transient_conversations": []})");
    EXPECT_THAT(Queue(), ElementsAre("Zeta", "Zeta", "beta", "Alpha"));

    // Completing changes the queue, so the loop runs over a copy of its items. The two Zetas leave
    // at once, beta waits for the server's answer, and Alpha stays.
    for (const auto& adapter : std::vector(Store().conversationsByPriority.Items()))
        adapter->PostComplete(nullptr);
    EXPECT_THAT(Queue(), ElementsAre("beta", "Alpha"));
    ExpectCall("game/conversation/complete_conversation/", {{"conversation_id", 4}}).Answer(R"({"conversations": []})");
    EXPECT_THAT(Queue(), ElementsAre("Alpha"));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(ConversationStoreTest, AManualConversationWaitsForItsCategory) {
    // The first is manual and has the category STORE, the second is manual without a category, and
    // the third has a category but isn't manual. Only the last may start while no category is
    // active, and the second not even when NONE is.
    Receive(R"({"conversations": [{"conversation": {"trigger_mode": 1, "trigger_category": 1}},
        {"conversation": {"trigger_mode": 1}}, {"conversation": {"trigger_category": 1}}]})");
    using enum ConversationTriggerCategory;
    EXPECT_FALSE(Store().userConversations[0]->CanStart({PVE}));
    EXPECT_TRUE(Store().userConversations[0]->CanStart({STORE}));
    EXPECT_FALSE(Store().userConversations[1]->CanStart({NONE, STORE}));
    EXPECT_TRUE(Store().userConversations[2]->CanStart({}));
}

TEST_F(ConversationStoreTest, AStageReadsItsStyleAndIgnoresWhatDoesNotFit) {
    Receive(R"({"conversations": [{"conversation": {"stages": [
        {"style": {"bubble_alignment": "center_right", "background_fade": 1, "header_disabled": true, "mood_data": "{}"}},
        {"on_right": true, "style": {"bubble_alignment": "Top_Left", "background_fade": "1", "header_disabled": 1}}]}}]})");
    const auto& stages = Store().userConversations[0]->GetStageAdapters();
    EXPECT_EQ(stages.at(0)->GetBubbleAlignment(), ConversationBubbleAlignment::CenterRight);
    EXPECT_EQ(stages[0]->GetBackgroundFade(), 1);
    EXPECT_TRUE(stages[0]->IsHeaderDisabled());
    EXPECT_EQ(stages[0]->GetCharacters().at(0).characterMood, "{}");
    EXPECT_EQ(stages.at(1)->GetBubbleAlignment(), ConversationBubbleAlignment::BottomRight);
    EXPECT_EQ(stages[1]->GetBackgroundFade(), 0.75f);
    EXPECT_FALSE(stages[1]->IsHeaderDisabled());
}

TEST_F(ConversationStoreTest, AnInjectedConversationIsListedOnceAndCallsBackAfterLeaving) {
    Spy read;
    const auto conversation = New<MiniGameConversation>();
    conversation->Setup(New<MiniGameStage>(), read.Observer());
    Store().InjectMiniGameConversation(conversation);
    Store().InjectMiniGameConversation(conversation);
    // An assertion, because the next step takes the first item of the queue.
    ASSERT_EQ(Queue().size(), 1u);
    Store().conversationsByPriority[0]->PostComplete(nullptr);
    EXPECT_THAT(Queue(), IsEmpty());
    EXPECT_EQ(read.TakeCount(), 1);
}

} // namespace

} // namespace Pellory
