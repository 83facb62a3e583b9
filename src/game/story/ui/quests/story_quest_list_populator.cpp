/*
 * Shows current and past quests in two tabs of one view. `RuntimeInitialize` builds the tabs once
 * and links them to shared lists and dictionaries, which later updates refill in place. The shared
 * quest utilities observe the stores, sort the quests and fill the cells. They call
 * `OnStoryQuestDataUpdate` at the start and when quest data, requirements or the earliest cooldown
 * change. Past quests open in a view of their own, while the utilities handle the details and the
 * start of current quests.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// A list of the story quests and daily quests. It has one tab for current quests and one for past quests.
class StoryQuestListPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<StoryQuestListPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { cooldownObservation.Clear(); }

    void OnStoryQuestDataUpdate();
    void OnPastQuestDetail(const ListRef& args);
    DictionaryRef BuildTab(const std::string& title, const std::string& pagePrefab,
                           const DictionaryRef& contents) const;

    ViewLayerPair pastQuestViewLayerPair;
    std::string tabPrefab;
    std::string activeAndAvailableTabPagePrefab;
    std::string pastTabPagePrefab;

    Utils::Entries activeAndAvailableQuests;
    Utils::PastEntries pastQuestInstances;
    // Has one cell for each entry of `activeAndAvailableQuests`, at the same index. The tab refers
    // to this list, so it must be refilled and not replaced by another one.
    ListRef activeAndAvailableQuestDataList;
    ListRef pastQuestInstanceDataList;
    DictionaryRef activeAndAvailableQuestContentsData;
    DictionaryRef pastQuestInstanceContentsData;
    ObservationSet cooldownObservation;
    const Utils::UIViews uiViews{UIView::STORY_QUEST, UIView::DAILY};
};

} // namespace

void StoryQuestListPopulator::RuntimeInitialize() {
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_quest_detail", &Utils::OnQuestDetail);
    AddCallback("on_start_quest", &Utils::OnStartQuest);
    AddCallback("on_past_quest", &StoryQuestListPopulator::OnPastQuestDetail);
    // The contents are linked before any quest is loaded. That works because the dictionaries and
    // the lists are shared: cells and "is_empty" values that are set later still reach the tabs.
    activeAndAvailableQuestContentsData["quest_active_list"] = activeAndAvailableQuestDataList;
    pastQuestInstanceContentsData["quest_past_list"] = pastQuestInstanceDataList;
    // The titles become plain strings here, so they are translated once, when the tabs are built.
    const ListRef tabs{
        BuildTab(LocalizedString("Ongoing"), activeAndAvailableTabPagePrefab, activeAndAvailableQuestContentsData),
        BuildTab(LocalizedString("Past"), pastTabPagePrefab, pastQuestInstanceContentsData)};
    widgetData["tabs"] = tabs;
    UpdateTabData(tabs); // For the names of the tabs in the metrics.
}

DictionaryRef StoryQuestListPopulator::BuildTab(const std::string& title, const std::string& pagePrefab,
                                                const DictionaryRef& contents) const {
    return {{"tab_title", title}, {"tab_prefab", tabPrefab}, {"tab_page_prefab", pagePrefab}, {"contents", contents}};
}

void StoryQuestListPopulator::StartRuntimePopulating() {
    // Runs the callback once before it returns, so the list is already filled when its quests are
    // marked as viewed. Quests that a later update adds aren't marked until populating starts
    // again.
    Utils::StartRuntimePopulating(observations, {this, &StoryQuestListPopulator::OnStoryQuestDataUpdate});
    Utils::MarkStoryQuestsAsViewed(activeAndAvailableQuests);
}

void StoryQuestListPopulator::OnStoryQuestDataUpdate() {
    const ObserverCallback<> refresh{this, &StoryQuestListPopulator::OnStoryQuestDataUpdate};
    // Replaces the earlier observation, because other quests may be available now.
    Utils::ObserveStoryQuestRequirements(refresh);
    // Searches the quest tables and not the lists of this class, so it can run before the lists
    // are filled.
    Utils::ObserveEarliestCooldown(cooldownObservation, uiViews, refresh);
    // Fills both lists of quests, and their cells.
    Utils::OnStoryQuestDataUpdate(uiViews, activeAndAvailableQuests, activeAndAvailableQuestDataList,
                                  pastQuestInstances, pastQuestInstanceDataList, /*tabId=*/{},
                                  /*putCumulativeDailyOnTop=*/false);
    // Read after both lists have been filled, so that each tab gets the state of the new data.
    activeAndAvailableQuestContentsData["is_empty"] = activeAndAvailableQuestDataList.IsEmpty();
    pastQuestInstanceContentsData["is_empty"] = pastQuestInstanceDataList.IsEmpty();
    SetDirty();
}

void StoryQuestListPopulator::OnPastQuestDetail(const ListRef& args) {
    // A past cell carries its quest instance as the first argument, and only that one is passed on
    // to the view.
    ViewManager::Instance().PresentView(pastQuestViewLayerPair,
                                        ListRef{args.Get(0).AsOrDefault<Ref<StoryQuestInstance>>()});
}

void StoryQuestListPopulator::Describe(Fields<StoryQuestListPopulator>& fields) {
    using Self = StoryQuestListPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("pastQuestView", &Self::pastQuestViewLayerPair)
        .Add("tabPrefab", &Self::tabPrefab)
        .Add("activeAndAvailableTabPagePrefab", &Self::activeAndAvailableTabPagePrefab)
        .Add("pastTabPagePrefab", &Self::pastTabPagePrefab);
}

const Registration storyQuestListPopulator([](TypeRegistry& types) { types.Add<StoryQuestListPopulator>(); });

} // namespace Pellory
