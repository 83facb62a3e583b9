#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/streamer/streamer_hints.h"
#include "game/minigame/ui/streamer/streamer_items.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/widget_event.h"

namespace Engine {
class CanvasGroup;
class Graphic;
} // namespace Engine

namespace Pellory {

struct StoryQuestInstance;

struct StreamerWidgetEventType : WidgetEventType {
    static constexpr WidgetEventType SPECIAL_ITEM_COLLECTED{0};
};

/// The view of the streamer game, for one run of one level. Its argument is the index of the level. The chat, the hero
/// and the other effects observe its events.
class StreamerPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<StreamerPopulator>& fields);

    const Ref<Streamer::GameState>& State() const { return state; }
    bool BonusModeEnabled() const { return bonusModeEnabled; }

    Event<> OnCountdownStarted;
    Event<> OnLevelStarted;
    Event<> OnExitStarted;
    Event<> OnBonusModeUpdated;
    /// Invoked by the first tap on an item after the points have reached the target.
    Event<> OnCollectedTargetPoints;
    Event<Streamer::ItemCategoryType> OnCollectedPoints;
    /// Invoked when the remaining time changes. Passes the remaining seconds.
    Event<int> OnTimerUpdated;

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void OnUpdate() override;

private:
    enum class Phase { Prepared, CountingIn, Playing, Finished, Left };

    void PrepareLevel();
    void StartLevelOnButtonClick();
    Routine StartCountdown();
    void StartLevel();

    void UpdateTimer(int secondsLeft);
    void UpdateTargetPoints();

    void ShowTapEffect(Vector2 screenPoint);
    void OnItemTapped(int points, Vector2 position, Color color, Streamer::ItemCategoryType category);
    void AddPoints(int points, Vector2 position, Color color, Streamer::ItemCategoryType category);
    void ShowFailure();
    void SetBonusModeEnabled(bool isEnabled);

    void OnCompleted();
    void StopRun();
    void Leave();
    Routine StartExitSequence();
    void OnRunCounted();
    void CollectRewards(const Handle<SceneNode>& claimButton);
    Ref<StoryQuestInstance> GetLinkedStoryQuestInstance() const;
    void OnClose();

    Ref<StreamerSettings> streamerSettings;
    ViewLayerPair gameCompletePopupView;
    ViewLayerPair miniGameLauncherViewPair;
    StreamerHints hints;
    StreamerItems items;

    Handle<CanvasGroup> gameplayUiCanvasGroup;
    Handle<Graphic> failOverlay;
    Handle<ObjectPool> tapEffectPool;
    Handle<ObjectPool> scoreEffectPool;
    Handle<RectTransform> contentRect;

    float gameplayUiFadeDuration = 0.4f;
    float failShowDuration = 0.25f;
    float failHideDuration = 0.4f;
    float countdownStartDelay = 1;
    float exitAnimationDuration = 1.5f;

    Ref<Streamer::GameState> state = New<Streamer::GameState>();
    Ref<Streamer::Level> currentLevel;
    int currentLevelIndex = 0;
    Phase phase = Phase::Prepared;
    bool bonusModeEnabled = false;
    bool hasReachedTarget = false;
    /// Whether the calls that report the run to the server have ended. A claim waits for this, because the server pays
    /// the reward only for a win that it has counted.
    bool isRunCounted = false;
    Callback<> waitingClaim;
    /// The seconds since the run began, without pauses.
    double playedSeconds = 0;
    int shownSeconds = 0;
};

} // namespace Pellory
