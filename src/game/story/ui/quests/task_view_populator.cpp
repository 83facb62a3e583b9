#include "game/story/ui/quests/task_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

const TaskViewPopulator::UIViews defaultUIViews{UIView::STORY_QUEST, UIView::DAILY, UIView::GROWTH};

Ref<StoryQuestTab> TabDefinitionOf(int tabId) {
    return TechTreeStore::Tables().storyQuestTabs[tabId];
}

bool HasFlag(const Ref<StoryQuestTab>& tab, std::string_view flag) {
    return tab && tab->style.Get(flag).AsOr(false);
}

bool IsTabDaily(const Ref<StoryQuestTab>& tab) {
    return HasFlag(tab, "is_daily");
}

bool IsTabCrossPromo(const Ref<StoryQuestTab>& tab) {
    return HasFlag(tab, "is_cross_promo");
}

/// Returns the cell of the cumulative daily quest. Returns null if the player has no such quest. Also returns null
/// while the quest is running or available, because the quest list then already contains its cell.
std::optional<DictionaryRef> FinishedCumulativeDailyQuestCell() {
    const Ref<StoryQuest> quest = StoryQuestUtils::GetCumulativeDailyStoryQuest();
    if (!quest || StoryQuestExtension::IsAlreadyStarted(*quest) || StoryQuestExtension::IsAvailable(*quest))
        return std::nullopt;
    return StoryQuestWidgetDataPopulator::GetCumulativeDailyWidgetData(quest);
}

DictionaryRef CrossPromoCell(const StoryQuestTab& tab) {
    const DictionaryRef cell = tab.style.Clone();
    cell["cell_identifier"] = "cross_promo";
    cell["show_cross_promo_args"] = ListRef{tab.style.Clone()};
    return cell;
}

} // namespace

void TaskViewPopulator::OnStart() {
    ViewWidgetPopulator::OnStart();
    if (tabBadgeDataSource)
        tabBadgeDataSource->OnBadgeStart();
}

void TaskViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, Optional(selectedTabId), Optional(uiViews, defaultUIViews));
    SetupTabs();
    if (tabBadgeDataSource)
        tabBadgeDataSource->SetBadgeConsumer(Handle<TaskViewPopulator>(this));
}

void TaskViewPopulator::SetupTabs() {
    std::vector<int> ids = TechTreeStore::Tables().storyQuestTabs.Entries().Keys();
    std::ranges::sort(ids);
    tabs.Clear();
    for (const int id : ids)
        tabs.Set(id, Tab());
}

void TaskViewPopulator::RuntimeInitialize() {
    AddCallback("on_tab_clicked", &TaskViewPopulator::OnTabClicked);
    AddCallback("on_ongoing_clicked", [this] { ShowOngoing(/*ongoing=*/true); });
    AddCallback("on_past_clicked", [this] { ShowOngoing(/*ongoing=*/false); });
    AddCallback("on_quest_detail", &Utils::OnQuestDetail);
    AddCallback("on_past_quest", [](const ListRef& args) {
        UIStoryQuestService::PresentPastStoryQuest(args.Get(0).AsOrDefault<Ref<StoryQuestInstance>>());
    });
    AddCallback("on_start", &Utils::OnStartQuest);
    AddCallback("on_collect", &Utils::OnCollectQuest);
    AddCallback("on_deep_link", &StoryQuestWidgetDataPopulator::OnDeepLink);
    AddCallback("on_view_cumulative_daily_reward", &TaskViewPopulator::OnViewCumulativeDailyReward);
    AddCallback("on_show_cross_promo", [this](const ListRef& args) {
        ViewManager::Instance().PresentView(crossPromoViewLayerPair, ListRef{args.Get(0)});
    });
}

void TaskViewPopulator::StartRuntimePopulating() {
    if (tabBadgeDataSource)
        tabBadgeDataSource->StartObserving();
    Utils::StartRuntimePopulating(observations, {this, &TaskViewPopulator::PopulateQuests});
}

void TaskViewPopulator::StopRuntimePopulating() {
    if (tabBadgeDataSource)
        tabBadgeDataSource->StopObserving();
    cooldownObservation.Clear();
}

void TaskViewPopulator::PopulateQuests() {
    const ObserverCallback<> refresh{this, &TaskViewPopulator::PopulateQuests};
    // Replaces the earlier observation, because other quests may be available now.
    Utils::ObserveStoryQuestRequirements(refresh);
    Utils::ObserveEarliestCooldown(cooldownObservation, uiViews, refresh);
    for (auto& [id, tab] : tabs)
        PopulateTab(id, tab);
    // Fills the bar with the buttons of the tabs.
    PopulateTabs();
    PopulateQuestList();
}

void TaskViewPopulator::PopulateTab(int tabId, Tab& tab) {
    const Ref<StoryQuestTab> definition = TabDefinitionOf(tabId);
    if (!definition)
        return;
    // `OnStoryQuestDataUpdate` fills the tab's lists. Of the past quests, only the cells are needed.
    Utils::PastEntries pastQuests;
    Utils::OnStoryQuestDataUpdate(uiViews, tab.activeQuests, tab.ongoingCells, pastQuests, tab.pastCells, tabId,
                                  /*putCumulativeDailyOnTop=*/true);
    // A finished cumulative daily quest stays among the ongoing ones until it starts again.
    if (const auto daily = IsTabDaily(definition) ? FinishedCumulativeDailyQuestCell() : std::nullopt)
        tab.ongoingCells.Insert(0, *daily);
    if (IsTabCrossPromo(definition) && CrossPromoStore::Instance().activeCampaign.Val())
        tab.ongoingCells.Insert(0, CrossPromoCell(*definition));
}

void TaskViewPopulator::PopulateTabs() {
    // A tab that has become empty loses its button. But it keeps its `tabButtonData`, so that the view doesn't switch
    // to another tab by itself.
    const ListRef tabButtons;
    for (auto& [id, tab] : tabs) {
        if (tab.ongoingCells.IsEmpty() && tab.pastCells.IsEmpty())
            continue;
        tab.tabButtonData = GetTabData(id, TabDefinitionOf(id));
        tabButtons.Add(*tab.tabButtonData);
    }
    widgetData["task_tabs"] = tabButtons;
    SetDirty();
}

DictionaryRef TaskViewPopulator::GetTabData(int tabId, const Ref<StoryQuestTab>& tab) const {
    const Value name = tab ? Value(tab->tabName) : Value();
    const ListRef argsOfTabClick{tabId};
    const DictionaryRef data{{"tab_name", name},
                             {"selected", tabId == selectedTabId},
                             {"tab_index", argsOfTabClick},
                             {"navigation_link_params", DictionaryRef{{"tab_name", name}}}};
    const int count = tabBadgeDataSource ? tabBadgeDataSource->GetTypedCount(/*type=*/tabId) : 0;
    data["tab_badge_count"] = count;
    data["tab_badge_text"] = std::to_string(count);
    return data;
}

void TaskViewPopulator::PopulateQuestList() {
    // A tab has `tabButtonData` as soon as it has had an entry, even if it is empty now.
    const auto hasHadQuests = [](const Tab& tab) { return tab.tabButtonData.has_value(); };
    const auto firstTabThatHadQuests =
        std::ranges::find_if(tabs, [&](const auto& entry) { return hasHadQuests(entry.value); });
    const Tab* selected = tabs.Find(selectedTabId);
    const bool canStaySelected = selected && hasHadQuests(*selected);
    if (!canStaySelected && firstTabThatHadQuests != tabs.end()) {
        SelectTab(firstTabThatHadQuests->key);
        selected = &firstTabThatHadQuests->value;
    }
    if (selected)
        Utils::MarkStoryQuestsAsViewed(selected->activeQuests);

    const Ref<StoryQuestTab> definition = TabDefinitionOf(selectedTabId);
    ListRef cells;
    if (selected)
        cells = showingOngoingQuests ? selected->ongoingCells : selected->pastCells;
    widgetData["show_ongoing"] = showingOngoingQuests;
    widgetData["task_list"] = cells;
    widgetData["is_task_list_empty"] = cells.IsEmpty();
    widgetData["show_ongoing_toggle"] =
        definition ? definition->style.Get("show_past_quests").AsOr(defaultShowPastQuests) : defaultShowPastQuests;
    // The daily tab shows no past quests. When the player has completed all daily quests, at most the cell of the
    // cumulative daily quest is left.
    widgetData["are_dailies_complete"] = IsTabDaily(definition) && cells.Count() < 2;
    SetDirty();
}

void TaskViewPopulator::SelectTab(int tabId) {
    selectedTabId = tabId;
    // Each tab first shows its ongoing quests, and not the past ones.
    showingOngoingQuests = true;
    for (const auto& [id, tab] : tabs) {
        if (tab.tabButtonData)
            tab.tabButtonData->Set("selected", id == tabId);
    }
}

void TaskViewPopulator::OnTabClicked(int tabId) {
    if (tabId == selectedTabId)
        return;
    SelectTab(tabId);
    PopulateQuestList();
}

void TaskViewPopulator::ShowOngoing(bool ongoing) {
    if (ongoing == showingOngoingQuests)
        return;
    showingOngoingQuests = ongoing;
    PopulateQuestList();
}

void TaskViewPopulator::OnViewCumulativeDailyReward(const ListRef& args) {
    const auto stageInstance = args.Get(0).AsOrDefault<Ref<StoryQuestStageInstance>>();
    const Ref<StoryQuestStage> stage =
        stageInstance ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance) : nullptr;
    if (!stage)
        return;
    const std::vector<Ref<Reward>> rewards(stage->rewards.begin(), stage->rewards.end());
    ViewManager::Instance().PresentView(stageRewardsViewLayerPair, RewardGridPopulator::BuildArgs(rewards));
}

void TaskViewPopulator::Describe(Fields<TaskViewPopulator>& fields) {
    using Self = TaskViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("tabBadgeDataSource", &Self::tabBadgeDataSource)
        .Add("defaultShowPastQuests", &Self::defaultShowPastQuests)
        .Add("stageRewardsView", &Self::stageRewardsViewLayerPair)
        .Add("crossPromoView", &Self::crossPromoViewLayerPair);
}

const Registration taskViewPopulator([](TypeRegistry& types) { types.Add<TaskViewPopulator>(); });

} // namespace Pellory
