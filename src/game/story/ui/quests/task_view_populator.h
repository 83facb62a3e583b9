#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Shows the player's quests in tabs. Each tab has a list of current quests and a list of past quests.
class TaskViewPopulator final : public ViewWidgetPopulator, public IBadgeDataConsumer {
public:
    using UIViews = StoryQuestStoreUtils::UIViews;

    /// Creates the arguments for opening the view. It shows the quests of `uiViews`, and begins with the tab `tabId`.
    /// If this tab is empty, it begins with the first tab that has entries.
    static ListRef BuildArgs(int tabId, const UIViews& uiViews) { return {tabId, Value::Box(uiViews)}; }

    /// Updates the quests in all tabs.
    void PopulateQuests();
    /// Called when the badge counts have changed.
    void OnDriverUpdate() override { PopulateTabs(); }

    static void Describe(Fields<TaskViewPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    struct Tab {
        /// The widget data of the tab's button. Null until the tab has any entries.
        std::optional<DictionaryRef> tabButtonData;
        ListRef ongoingCells;
        ListRef pastCells;
        Utils::Entries activeQuests;
    };

    void OnStart() override;
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void SetupTabs();
    void PopulateTab(int tabId, Tab& tab);
    void PopulateTabs();
    void PopulateQuestList();
    DictionaryRef GetTabData(int tabId, const Ref<StoryQuestTab>& tab) const;
    void SelectTab(int tabId);

    void OnTabClicked(int tabId);
    void ShowOngoing(bool ongoing);
    void OnViewCumulativeDailyReward(const ListRef& args);

    Handle<AbstractTypedBadgeDataSource> tabBadgeDataSource;
    bool defaultShowPastQuests = true;
    ViewLayerPair stageRewardsViewLayerPair;
    ViewLayerPair crossPromoViewLayerPair;

    UIViews uiViews;
    int selectedTabId = 0;
    /// Maps the id of each tab to its contents, in ascending order of the ids.
    Dictionary<int, Tab> tabs;
    bool showingOngoingQuests = true;
    ObservationSet cooldownObservation;
};

} // namespace Pellory
