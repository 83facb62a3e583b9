#include "game/minigame/ui/streamer/streamer_hints.h"

#include "engine/canvas/canvas_group.h"
#include "engine/tween/tweens.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/conversations/mini_game_conversation.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

using namespace Streamer;

void TutorialStory::Describe(Fields<TutorialStory>& fields) {
    fields.Add("type", &TutorialStory::type)
        .Add("message", &TutorialStory::message)
        .Add("bubble", &TutorialStory::bubblePrefabAddress)
        .Add("position", &TutorialStory::bubblePosition)
        .Add("alignment", &TutorialStory::bubbleAlignment);
}

void TutorialStory::Show(const Callback<>& onRead) const {
    const auto stage = New<MiniGameStage>();
    stage->stageMessage = message;
    stage->bubbleAddress = bubblePrefabAddress;
    stage->bubblePosition = bubblePosition;
    stage->bubbleAlignment = bubbleAlignment;
    const Ref<MiniGameConversation> conversation = New<MiniGameConversation>();
    conversation->Setup(stage, onRead);
    ConversationStore::Instance().InjectMiniGameConversation(conversation);
}

void StreamerHints::Describe(Fields<StreamerHints>& fields) {
    using Self = StreamerHints;
    fields.Add("stories", &Self::tutorialStories)
        .Add("pauseAlpha", &Self::pauseTransitionTargetAlpha)
        .Add("pauseTransition", &Self::pauseTransitionDuration)
        .Add("foreground", &Self::foregroundContainer);
}

void StreamerHints::StartTracking(const Ref<Tutorial>& levelTutorial, const Ref<Streamer::GameState>& run) {
    tutorial = levelTutorial;
    state = run;
    tutorial->StartTracking(state, {this, &StreamerHints::OnTutorialTriggered});
}

void StreamerHints::StopTracking() {
    if (tutorial)
        tutorial->StopTracking();
    // A fade that is still running would show a hint or end the pause when it is complete.
    Tweens::KillAllOf(*foregroundContainer);
    // Removes the hints that are still open, since they explain a run that is over. `openHints` isn't set back to 0,
    // because each run has its own `StreamerHints`.
    ConversationStore& conversations = ConversationStore::Instance();
    for (const auto& conversation : std::vector(conversations.miniGameConversations.Items()))
        conversations.RemoveMiniGameConversation(conversation);
}

const TutorialStory* StreamerHints::GetTutorialStory(const BaseTrigger& trigger) const {
    const auto story = std::ranges::find(tutorialStories, trigger.StoryType(),
                                         [](const TutorialStory& candidate) { return std::optional(candidate.type); });
    return story != tutorialStories.end() ? &*story : nullptr;
}

void StreamerHints::OnTutorialTriggered(const Ref<BaseTrigger>& trigger) {
    const TutorialStory* story = GetTutorialStory(*trigger);
    if (!story)
        return;
    ++openHints;
    state->SetPaused(true);
    Tweens::Fade(*foregroundContainer, pauseTransitionTargetAlpha, pauseTransitionDuration)
        .OnComplete({this, [this, story = *story] { story.Show({this, &StreamerHints::OnTutorialCompleted}); }});
}

void StreamerHints::OnTutorialCompleted() {
    // Continues the run only when the last hint has been closed. Several hints can be open if their triggers have fired
    // at the same time.
    --openHints;
    if (openHints > 0)
        return;
    Tweens::Fade(*foregroundContainer, 0, pauseTransitionDuration).OnComplete({this, [this] {
                                                                                   state->SetPaused(false);
                                                                               }});
}

} // namespace Pellory
