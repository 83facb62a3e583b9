#pragma once

#include "foundation/localization/localized_string.h"
#include "game/minigame/model/tutorial.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Engine {
class CanvasGroup;
}

namespace Pellory {

/// What the game says when a trigger of a level's tutorial fires.
struct TutorialStory {
    void Show(const Callback<>& onRead) const;

    static void Describe(Fields<TutorialStory>& fields);

    Streamer::TutorialStoryType type = Streamer::TutorialStoryType::INACTIVITY;
    LocalizedString message;
    std::string bubblePrefabAddress;
    ConversationPosition bubblePosition = ConversationPosition::Left;
    ConversationBubbleAlignment bubbleAlignment = ConversationBubbleAlignment::CenterMiddle;
};

/// Shows the hints of a run, which pauses meanwhile.
class StreamerHints : public Object {
public:
    void StartTracking(const Ref<Streamer::Tutorial>& levelTutorial, const Ref<Streamer::GameState>& run);
    /// Must follow the start, however the run ends. What is still open closes.
    void StopTracking();

    static void Describe(Fields<StreamerHints>& fields);

private:
    const TutorialStory* GetTutorialStory(const Streamer::BaseTrigger& trigger) const;
    void OnTutorialTriggered(const Ref<Streamer::BaseTrigger>& trigger);
    void OnTutorialCompleted();

    std::vector<TutorialStory> tutorialStories;
    float pauseTransitionTargetAlpha = 0.6f;
    float pauseTransitionDuration = 0.3f;
    /// Darkens the game.
    Handle<CanvasGroup> foregroundContainer;

    Ref<Streamer::Tutorial> tutorial;
    Ref<Streamer::GameState> state;
    int openHints = 0;
};

} // namespace Pellory
