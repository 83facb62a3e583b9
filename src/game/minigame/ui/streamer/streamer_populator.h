#pragma once

#include "engine/frame/routine.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/spawn_plan.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/streamer/collectable_item.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/widget_event.h"

namespace Engine {
class CanvasGroup;
class Graphic;
} // namespace Engine

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

class RequiredItemController;
class StreamerTapEffect;
struct StoryQuestInstance;

struct StreamerWidgetEventType : WidgetEventType {
    static constexpr WidgetEventType SPECIAL_ITEM_COLLECTED{0};
};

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
    void OnUpdate() override;

private:
    enum class Phase { Prepared, CountingIn, Playing, Finished, Left };

    struct ItemLayer {
        static void Describe(Fields<ItemLayer>& fields);

        Streamer::ItemType type = Streamer::ItemType();
        bool bonusType = false;
        Handle<SceneNode> container;
    };

    void PrepareLevel();
    void ShowRequiredItems();
    void StartLevelOnButtonClick();
    Routine StartCountdown();
    Routine RequiredItemsScaleAnimation();
    void StartLevel();

    void UpdateTimer(int secondsLeft);
    void UpdateTargetPoints();

    void SpawnDueItems();
    template <class T>
    void SpawnItem(const Streamer::Spawn& spawn);
    Handle<SceneNode> ContainerFor(Streamer::ItemType type, bool isBonus) const;
    void OnItemCollected(CollectableItem& tapped);
    void OnItemUnavailable(StreamerCollectableItem& item);
    void RemoveItem(StreamerCollectableItem& item);
    Handle<RequiredItemController> GetRequiredItemController(Streamer::ItemType type) const;
    bool CollectBonus(StreamerCollectableItem& item, RequiredItemController& slot);
    void StartBonus(RequiredItemController& slot);
    void SetBonusModeEnabled(bool isEnabled);
    void AddPoints(int points, Vector2 place, Color color, Streamer::ItemCategoryType category);
    void ShowFailure();

    void SpawnTapSfx(Vector2 screenPoint);

    const TutorialStory* GetTutorialStory(const Streamer::BaseTrigger& trigger) const;
    void OnTutorialTriggered(const Ref<Streamer::BaseTrigger>& trigger);
    void OnTutorialCompleted();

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
    std::vector<TutorialStory> tutorialStories;

    Handle<CanvasGroup> gameplayUiCanvasGroup;
    Handle<CanvasGroup> foregroundContainer;
    Handle<Graphic> failOverlay;
    Handle<ObjectPool> collectableItemPool;
    Handle<ObjectPool> tapSfxPool;
    Handle<ObjectPool> scoreSfxPool;
    Handle<RectTransform> contentRect;
    std::vector<ItemLayer> itemLayers;
    Handle<SceneNode> defaultItemLayerBonusContainer;
    std::vector<Handle<RequiredItemController>> requiredItems;

    float gameplayUiHideDuration = 0.4f;
    float pauseTransitionTargetAlpha = 0.6f;
    float pauseTransitionDuration = 0.3f;
    float failShowDuration = 0.25f;
    float failHideDuration = 0.4f;
    float countdownStartDelay = 1;
    float exitAnimationDuration = 1.5f;
    float requiredItemScaleDuration = 0.6f;
    float requiredItemIntervalDuration = 0.5f;
    float requiredItemsShowDelay = 0.2f;

    Ref<Streamer::GameState> state = New<Streamer::GameState>();
    Ref<Streamer::Level> currentLevel;
    int currentLevelIndex = 0;
    Phase phase = Phase::Prepared;
    bool bonusModeEnabled = false;
    bool hasReachedTarget = false;
    /// The server pays for a win only once it has counted it, which a claim waits for.
    bool isCounted = false;
    Callback<> waitingClaim;
    int openHints = 0;
    /// Of play that was not paused.
    double playedSeconds = 0;
    int shownSeconds = 0;
    std::vector<Streamer::Spawn> spawns;
    size_t nextSpawn = 0;
    std::vector<Handle<StreamerCollectableItem>> itemObjects;
};

} // namespace Pellory
