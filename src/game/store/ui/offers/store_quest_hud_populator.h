#pragma once

#include "engine/frame/routine.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct StoryQuestInstance;

/// A button of the HUD for the running quests of the store. Of several it shows one after the other.
class StoreQuestHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<StoreQuestHudPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { StopRotation(); }

    void OnStoryQuestDataUpdate();
    void UpdateDisplay();
    void DisplayNextQuestInstance();
    void DisplayCurrentQuestInstance();

    Routine RotateDisplayedStoryQuest(bool isResumed);
    Routine Fade(bool isInverted);
    void SetAlpha(float alpha);
    void StopRotation();

    /// In seconds.
    float rotationInterval = 5;
    float fadeTime = 0.4;

    Utils::Entries activeAndAvailableQuests;
    ValueList activeAndAvailableQuestDataList;
    /// Of the entries, those that have been started, each with its data.
    std::vector<std::pair<Ref<StoryQuestInstance>, ValueDictionary>> displayableQuestInstances;
    std::optional<size_t> displayedQuestIndex;
    Ref<RunningRoutine> rotateDisplayedStoryQuestRoutine;
};

} // namespace Pellory
