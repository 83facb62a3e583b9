/*
 * Declares a quest list with two tabs that keeps its quests in two forms, as typed entries for the
 * logic and as plain cell data for the view.
 */
#pragma once

#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// A list of the story and daily quests, with a tab for what is going on and one for the past.
class StoryQuestListPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<StoryQuestListPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { cooldownObservation.Clear(); }

    void OnStoryQuestDataUpdate();
    void OnPastQuestDetail(const ValueList& args);
    ValueDictionary BuildTab(const std::string& title, const std::string& pagePrefab,
                             const ValueDictionary& contents) const;

    ViewLayerPair pastQuestViewLayerPair;
    std::string tabPrefab;
    std::string activeAndAvailableTabPagePrefab;
    std::string pastTabPagePrefab;

    Utils::Entries activeAndAvailableQuests;
    Utils::PastEntries pastQuestInstances;
    // The cell data is kept in members, so that an update can refill the same cells and needn't
    // build the tabs again.
    ValueList activeAndAvailableQuestDataList;
    ValueList pastQuestInstanceDataList;
    ValueDictionary activeAndAvailableQuestContentsData;
    ValueDictionary pastQuestInstanceContentsData;
    // Kept in a set of its own, so that the watched timer can be exchanged without ending other
    // observations.
    ObservationSet cooldownObservation;
    const Utils::UIViews uiViews{UIView::STORY_QUEST, UIView::DAILY};
};

} // namespace Pellory
