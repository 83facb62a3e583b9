/*
 * Keeps the quests of one day sorted by index, marks one of them as selected and turns the day
 * into widget data. Changes in a quest are passed on to whoever observes the day.
 */
#include "game/events/ui/gauntlet/gauntlet_quest_day_model.h"

#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {

bool GauntletQuestDayModel::IsStarted() const {
    return std::ranges::any_of(trialsGroups, [](const auto& trialsGroup) { return trialsGroup->IsStarted(); });
}

void GauntletQuestDayModel::AddQuest(const Ref<StoryQuest>& quest) {
    // The index is the last digit of the view id, so 21 gives 1. A quest without a view id gets 0.
    const auto model = New<StoryQuestModel>(quest, UiViewIdToIndex(quest->uiViewId.value_or(0)));
    model->selected = model->Index() == trialsGroupIndex;
    model->Observe({this, &GauntletQuestDayModel::NotifyObserversSafe});
    trialsGroups.push_back(model);
    // `GauntletQuestModel` checks only the front element to see whether the day has its first
    // trials group, so the lowest index has to come first.
    SortBy(trialsGroups, [](const Ref<StoryQuestModel>& trialsGroup) { return trialsGroup->Index(); });
}

void GauntletQuestDayModel::UpdateQuest(const StoryQuestInstance& instance) {
    for (const Ref<StoryQuestModel>& trialsGroup : trialsGroups) {
        if (trialsGroup->QuestId() == instance.questId)
            trialsGroup->Update(instance);
    }
}

// Doesn't notify observers. `GauntletQuestModel::SetTrialsGroup` does so after calling this.
void GauntletQuestDayModel::SetTrialsGroup(int index) {
    trialsGroupIndex = index;
    for (const Ref<StoryQuestModel>& trialsGroup : trialsGroups)
        trialsGroup->selected = trialsGroup->Index() == index;
}

DictionaryRef GauntletQuestDayModel::ToWidgetData(const DictionaryRef& dataTarget) {
    dataTarget["number"] = number;
    dataTarget["selected"] = selected;
    dataTarget["tab_index"] = ListRef{number};             // No view uses this value now.
    dataTarget["day_args"] = ListRef{number, IsStarted()}; // The arguments of "on_day_clicked".
    dataTarget["is_started"] = IsStarted();
    dataTarget["has_ready_to_collect"] = std::ranges::any_of(
        trialsGroups, [](const auto& trialsGroup) { return trialsGroup->HasReadyToCollectTasks(); });
    return dataTarget;
}

} // namespace Pellory
