#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The player's quests by tab, each with a list of what is going on and one of the past.
class TaskViewPopulator final : public ViewWidgetPopulator, public IBadgeDataConsumer {
public:
    using UIViews = StoryQuestStoreUtils::UIViews;

    /// It opens at that tab if there is anything in it. Without views it shows the story, the dailies and growth.
    static ValueList BuildArgs(int tabId, const UIViews& uiViews) { return {tabId, Value::Box(uiViews)}; }

    /// Fills every tab anew.
    void PopulateQuests();
    /// The badge counts have changed.
    void OnDriverUpdate() override { PopulateTabs(); }

    static void Describe(Fields<TaskViewPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    struct Tab {
        /// Null until there has been anything in the tab.
        std::optional<ValueDictionary> widget;
        ValueList ongoingCells;
        ValueList pastCells;
        Utils::Entries activeQuests;
    };

    void OnStart() override;
    void RuntimeSetup(const ValueList& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void SetupTabs();
    void PopulateTab(int tabId, Tab& tab);
    void PopulateTabs();
    void PopulateQuestList();
    ValueDictionary GetTabData(int tabId, const Ref<StoryQuestTab>& tab) const;
    void SelectTab(int tabId);

    void OnTabClicked(int tabId);
    void ShowOngoing(bool ongoing);
    void OnViewCumulativeDailyReward(const ValueList& args);

    Handle<AbstractTypedBadgeDataSource> tabBadgeDataSource;
    bool defaultShowPastQuests = true;
    ViewLayerPair stageRewardsViewLayerPair;
    ViewLayerPair crossPromoViewLayerPair;

    UIViews uiViews;
    int selectedTabId = 0;
    /// By id, in ascending order.
    Dictionary<int, Tab> tabs;
    bool showingOngoingQuests = true;
    ObservationSet cooldownObservation;
};

} // namespace Pellory
