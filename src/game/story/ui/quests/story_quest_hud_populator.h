#pragma once

#include "game/common/ui/view_presentor_utility.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

/// The strip on the HUD: one of the player's quests at a time, with what there is to do next. It can be folded.
class StoryQuestHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<StoryQuestHudPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { cooldownObservation.Clear(); }

    void OnStoryQuestDataUpdate();
    void OnLastViewedStoryQuestIdUpdate();
    void PopulateHUDVisibility();
    void PopulateCurrentlyDisplayedStoryQuestInstance();
    void PopulateInstance(const Ref<StoryQuestInstance>& instance);
    void InjectActiveConversations();

    /// Null when nothing is shown.
    Ref<Object> DisplayedEntry() const;
    std::optional<int> IndexOfQuest(int questId) const;
    void MoveBy(int step);

    void OnToggleQuestPreview();
    void OnQuestList() const;

    ViewLayerPair questListViewLayerPair;
    UIViewHashSet uiViews;

    Utils::Entries activeAndAvailableQuests;
    std::optional<int> currentlyDisplayedStoryQuestOrInstanceIndex;
    bool isStoryQuestPreviewOpen = true;
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;
    ObservationSet cooldownObservation;
};

} // namespace Pellory
