#pragma once

#include "foundation/localization/localized_string.h"
#include "game/minigame/model/tutorial.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Engine {
class CanvasGroup;
}

namespace Pellory {

/// A hint that is shown when a trigger of the level's tutorial fires.
struct TutorialStory {
    void Show(const Callback<>& onRead) const;

    static void Describe(Fields<TutorialStory>& fields);

    Streamer::TutorialStoryType type = Streamer::TutorialStoryType::INACTIVITY;
    LocalizedString message;
    std::string bubblePrefabAddress;
    ConversationPosition bubblePosition = ConversationPosition::Left;
    ConversationBubbleAlignment bubbleAlignment = ConversationBubbleAlignment::CenterMiddle;
};

/// Shows the hints of a run, and pauses the run while a hint is open.
class StreamerHints : public Object {
public:
    void StartTracking(const Ref<Streamer::Tutorial>& levelTutorial, const Ref<Streamer::GameState>& run);
    /// Stops the triggers and closes open hints. Must be called after every `StartTracking`, however the run ends.
    void StopTracking();

    static void Describe(Fields<StreamerHints>& fields);

private:
    const TutorialStory* GetTutorialStory(const Streamer::BaseTrigger& trigger) const;
    void OnTutorialTriggered(const Ref<Streamer::BaseTrigger>& trigger);
    void OnTutorialCompleted();

    std::vector<TutorialStory> tutorialStories;
    float pauseTransitionTargetAlpha = 0.6f;
    float pauseTransitionDuration = 0.3f;
    /// An overlay that darkens the game while a hint is open.
    Handle<CanvasGroup> foregroundContainer;

    Ref<Streamer::Tutorial> tutorial;
    Ref<Streamer::GameState> state;
    int openHints = 0;
};

} // namespace Pellory
