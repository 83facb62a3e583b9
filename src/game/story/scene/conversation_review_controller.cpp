/*
 * Turns a configured question into a conversation of a single message with two choices. The
 * question is looked up by type in the described list, its texts and character are copied into a
 * new stage, and the caller's completions are attached to the choices. The conversation store then
 * receives the stage, so nothing is displayed from here directly.
 */
#include "game/story/scene/conversation_review_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/conversations/review_conversation.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

// A character asks the player about the game, such as whether they want to rate it.
void ConversationReviewController::ShowReviewStory(ReviewStoryType type, Completion<> onContinue,
                                                   Completion<> onCancel) const {
    const auto story = std::ranges::find(reviewStories, type, &ReviewStory::type);
    if (story == reviewStories.end())
        return Logging::LogError("Can't find story type {0} in ConversationReviewController.reviewStories.",
                                 EnumName(type));
    const auto stage = New<ReviewStage>();
    stage->stageMessage = story->message;
    // All three are plain strings matched by position only, so the compiler may not notice a swap.
    stage->character = {story->characterPrefabAddress, story->characterName, story->mood};
    stage->bubblePosition = story->bubblePosition;
    stage->bubbleAddress = story->bubblePrefabAddress;
    // The agreeing choice is added first, the declining one second. Each completion is moved into
    // its choice, so it must not be used here afterwards.
    stage->AddChoice(story->confirmText, std::move(onContinue));
    stage->AddChoice(story->cancelText, std::move(onCancel));
    ConversationStore::Instance().InjectReviewConversation(stage);
}

// Some keys differ from their members: "confirm" fills `confirmText`, and "character" fills the
// prefab address, not the name. Renaming a key cuts off existing data that uses it.
void ConversationReviewController::ReviewStory::Describe(Fields<ReviewStory>& fields) {
    fields.Add("type", &ReviewStory::type)
        .Add("message", &ReviewStory::message)
        .Add("confirm", &ReviewStory::confirmText)
        .Add("cancel", &ReviewStory::cancelText)
        .Add("characterName", &ReviewStory::characterName)
        .Add("character", &ReviewStory::characterPrefabAddress)
        .Add("bubble", &ReviewStory::bubblePrefabAddress)
        .Add("bubblePosition", &ReviewStory::bubblePosition)
        .Add("mood", &ReviewStory::mood);
}

void ConversationReviewController::Describe(Fields<ConversationReviewController>& fields) {
    fields.Add("stories", &ConversationReviewController::reviewStories);
}

const Registration conversationReviewController([](TypeRegistry& types) { types.Add<ConversationReviewController>(); });

} // namespace Pellory
