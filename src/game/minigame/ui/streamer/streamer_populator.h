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

/// The streamer game's view: one run of one level, whose index is its argument. The chat, the streamer and the other
/// effects listen to its events.
class StreamerPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<StreamerPopulator>& fields);

    const Ref<Streamer::GameState>& State() const { return state; }
    bool BonusModeEnabled() const { return bonusModeEnabled; }

    Event<> OnCountdownStarted;
    Event<> OnLevelStarted;
    Event<> OnExitStarted;
    Event<> OnBonusModeUpdated;
    /// Once a run, when a tap has brought the points to the target.
    Event<> OnCollectedTargetPoints;
    Event<Streamer::ItemCategoryType> OnCollectedPoints;
    /// With the seconds left.
    Event<int> OnTimerUpdated;

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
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

    void SpawnTapSfx(Vector2 screenPoint);
    void OnItemTapped(int points, Vector2 place, Color color, Streamer::ItemCategoryType category);
    void AddPoints(int points, Vector2 place, Color color, Streamer::ItemCategoryType category);
    void ShowFailure();
    void SetBonusModeEnabled(bool isEnabled);

    void OnCompleted();
    void StopRun();
    void Leave();
    Routine StartExitSequence();
    void OnCounted();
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
    Handle<ObjectPool> tapSfxPool;
    Handle<ObjectPool> scoreSfxPool;
    Handle<RectTransform> contentRect;

    float gameplayUiHideDuration = 0.4f;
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
    /// The server pays for a win only once it has counted it, which a claim waits for.
    bool isCounted = false;
    Callback<> waitingClaim;
    /// Of play that was not paused.
    double playedSeconds = 0;
    int shownSeconds = 0;
};

} // namespace Pellory
