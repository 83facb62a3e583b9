#include "game/story/ui/quests/story_quest_list_populator.h"

#include "foundation/localization/localized_string.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

using Self = StoryQuestListPopulator;

void Self::RuntimeInitialize() {
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_quest_detail", &Utils::OnQuestDetail);
    AddCallback("on_start_quest", &Utils::OnStartQuest);
    AddCallback("on_past_quest", &Self::OnPastQuestDetail);
    activeAndAvailableQuestContentsData["quest_active_list"] = activeAndAvailableQuestDataList;
    pastQuestInstanceContentsData["quest_past_list"] = pastQuestInstanceDataList;
    const ValueList tabs{
        BuildTab(LocalizedString("Ongoing"), activeAndAvailableTabPagePrefab, activeAndAvailableQuestContentsData),
        BuildTab(LocalizedString("Past"), pastTabPagePrefab, pastQuestInstanceContentsData)};
    widgetData["tabs"] = tabs;
    UpdateTabData(tabs);
}

ValueDictionary Self::BuildTab(const std::string& title, const std::string& pagePrefab,
                               const ValueDictionary& contents) const {
    return {{"tab_title", title}, {"tab_prefab", tabPrefab}, {"tab_page_prefab", pagePrefab}, {"contents", contents}};
}

void Self::StartRuntimePopulating() {
    Utils::StartRuntimePopulating(observations, {this, &Self::OnStoryQuestDataUpdate});
    Utils::MarkStoryQuestsAsViewed(activeAndAvailableQuests);
}

void Self::OnStoryQuestDataUpdate() {
    const ObserverCallback<> refresh{this, &Self::OnStoryQuestDataUpdate};
    Utils::ObserveStoryQuestRequirements(refresh);
    Utils::ObserveEarliestCooldown(cooldownObservation, uiViews, refresh);
    Utils::OnStoryQuestDataUpdate(uiViews, activeAndAvailableQuests, activeAndAvailableQuestDataList,
                                  &pastQuestInstances, &pastQuestInstanceDataList, {}, false);
    activeAndAvailableQuestContentsData["is_empty"] = activeAndAvailableQuestDataList.IsEmpty();
    pastQuestInstanceContentsData["is_empty"] = pastQuestInstanceDataList.IsEmpty();
    SetDirty();
}

void Self::OnPastQuestDetail(const ValueList& args) {
    ViewManager::Instance().PresentView(pastQuestViewLayerPair, ValueList{args.Get(0).AsOr<Ref<StoryQuestInstance>>()});
}

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("pastQuestView", &Self::pastQuestViewLayerPair)
        .Add("tabPrefab", &Self::tabPrefab)
        .Add("activeAndAvailableTabPagePrefab", &Self::activeAndAvailableTabPagePrefab)
        .Add("pastTabPagePrefab", &Self::pastTabPagePrefab);
}

} // namespace Pellory
