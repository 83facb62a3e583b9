/*
 * Decides whether the HUD offers the mini game, and which level its button starts. While the
 * widget is populated, results of the mini game and changes in the story both lead to
 * `OnAvailabilityChanged`, which searches the levels anew and hands the outcome to the widget's
 * data. A press then opens the launcher for the level that the last search found, without
 * searching again.
 */
#include "engine/data/type_registry.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/mini_game_launcher_populator.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/records/story_quest_state.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// The button in the HUD that starts the mini game. It is shown while the story offers a level that the player hasn't
/// won yet.
class MiniGameAvailabilityPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<MiniGameAvailabilityPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnAvailabilityChanged();
    std::optional<int> FirstPlayableLevel() const;
    void StartMiniGame() const;

    ViewLayerPair miniGameViewPair;
    Ref<StreamerSettings> streamerSettings;
    // The index that the last search found, or no value if no level can be played.
    std::optional<int> currentLevel;
};

} // namespace

void MiniGameAvailabilityPopulator::Describe(Fields<MiniGameAvailabilityPopulator>& fields) {
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("launcher", &MiniGameAvailabilityPopulator::miniGameViewPair)
        .Add("settings", &MiniGameAvailabilityPopulator::streamerSettings);
}

void MiniGameAvailabilityPopulator::RuntimeInitialize() {
    AddCallback("on_start_mini_game", [this] { StartMiniGame(); });
}

void MiniGameAvailabilityPopulator::StartRuntimePopulating() {
    using Self = MiniGameAvailabilityPopulator;
    // Each `Add` here has its `Remove` in `StopRuntimePopulating`, with the same object and
    // method. A new subscription of this kind needs its counterpart there.
    streamerSettings->OnLevelWon.Add({this, &Self::OnAvailabilityChanged});
    streamerSettings->OnLevelFailed.Add({this, &Self::OnAvailabilityChanged});
    StoryQuestListPopulatorUtils::ObserveStoryQuestData(observations, {this, &Self::OnAvailabilityChanged});
    // The callbacks above are for later changes, so the first state is computed here.
    OnAvailabilityChanged();
}

void MiniGameAvailabilityPopulator::StopRuntimePopulating() {
    streamerSettings->OnLevelWon.Remove({this, &MiniGameAvailabilityPopulator::OnAvailabilityChanged});
    streamerSettings->OnLevelFailed.Remove({this, &MiniGameAvailabilityPopulator::OnAvailabilityChanged});
}

void MiniGameAvailabilityPopulator::OnAvailabilityChanged() {
    StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements(
        {this, &MiniGameAvailabilityPopulator::OnAvailabilityChanged});
    currentLevel = FirstPlayableLevel();
    widgetData["mini_game_available"] = currentLevel.has_value();
    SetDirty();
}

// Picks the lowest index that passes both tests, and doesn't stop at a level whose stage is still
// ahead. If level 0 is completed, the stage of level 1 isn't reached and level 2 passes both
// tests, the result is 2.
std::optional<int> MiniGameAvailabilityPopulator::FirstPlayableLevel() const {
    HashSet<int> reachedStageIds;
    for (const Ref<StoryQuestStageInstance>& stageInstance : StoryQuestStoreUtils::GetStoryQuestStageInstances())
        reachedStageIds.Add(stageInstance->stageId);
    for (int level = 0; level < streamerSettings->LevelsCount(); ++level) {
        if (!streamerSettings->IsCompleted(level) &&
            reachedStageIds.Contains(streamerSettings->levels[level]->availableStoryQuestStage))
            return level;
    }
    return std::nullopt;
}

// Does nothing if the last search found no level.
void MiniGameAvailabilityPopulator::StartMiniGame() const {
    if (currentLevel)
        ViewManager::Instance().PresentView(
            miniGameViewPair, MiniGameLauncherPopulator::BuildArgs(streamerSettings->Type(), *currentLevel));
}

const Registration miniGameAvailabilityPopulator([](TypeRegistry& types) {
    types.Add<MiniGameAvailabilityPopulator>();
});

} // namespace Pellory
