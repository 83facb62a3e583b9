#include "game/events/ui/gauntlet/gauntlet_quest_reactive_model_manager.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"

namespace Pellory {
namespace {

using TabType = GauntletQuestModel::TabType;

/// Whether `dayQuest` belongs to the same gauntlet as the bar quest `barQuestId`. This is so if its
/// `viewingPrerequisites` name this bar quest, or no bar quest at all.
bool IsOf(const StoryQuest& dayQuest, int barQuestId) {
    bool isOfBar = false, isOfAnother = false;
    const auto look = [&](const BasicPrerequisite& rule) {
        const Ref<StoryQuest>& named = TechTreeStore::Tables().storyQuests[rule.prerequisiteId.value_or(0)];
        if (!named || named->uiView != UIView::GAUNTLET || named->uiViewId != TabType::Bar)
            return;
        (named->questId == barQuestId ? isOfBar : isOfAnother) = true;
    };
    if (dayQuest.viewingPrerequisites) {
        for (const auto& [group, rules] : dayQuest.viewingPrerequisites->prerequisites)
            rules->ForEachLeaf(look);
    }
    return isOfBar || !isOfAnother;
}

std::vector<Ref<StoryQuest>> GetDayQuests(int barQuestId) {
    auto quests = StoryQuestStoreUtils::GetStoryQuests(UIView::GAUNTLET, TabType::Bar, true).ToVector();
    std::erase_if(quests, [&](const Ref<StoryQuest>& quest) { return !IsOf(*quest, barQuestId); });
    return quests;
}

/// Each day of a gauntlet has its own quests. Returns the instances of these quests. Leaves out those that had ended
/// before the gauntlet began, because they belong to an earlier gauntlet.
std::vector<Ref<StoryQuestInstance>> GetDayQuestsInstances(const StoryQuestInstance& barInstance) {
    auto instances = StoryQuestStoreUtils::GetStoryQuestInstances(UIView::GAUNTLET, TabType::Bar, true).ToVector();
    std::erase_if(instances, [&](const Ref<StoryQuestInstance>& instance) {
        return instance->endDate && *instance->endDate < barInstance.startDate;
    });
    return instances;
}

} // namespace

GauntletQuestReactiveModelManager& GauntletQuestReactiveModelManager::Instance() {
    if (!TryInstance())
        New<GauntletQuestReactiveModelManager>();
    return Singleton::Instance();
}

void GauntletQuestReactiveModelManager::Subscribe() {
    Unsubscribe();
    StoryQuestListPopulatorUtils::StartRuntimePopulating(observations,
                                                         {this, &GauntletQuestReactiveModelManager::OnQuestsUpdated});
}

void GauntletQuestReactiveModelManager::OnQuestsUpdated() {
    // Observes the requirements again, because the quests may have changed, and each quest has its own requirements.
    StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements(
        {this, &GauntletQuestReactiveModelManager::OnQuestsUpdated});

    const Ref<StoryQuestInstance> barInstance = GetBarQuestInstance();
    if (model && !(barInstance && barInstance->instanceId == model->QuestInstanceId()))
        CleanUpModel();
    if (!barInstance)
        return;
    const bool hasBegun = !model;
    if (hasBegun)
        model = New<GauntletQuestModel>(*barInstance, GetDayQuests(barInstance->questId));
    UpdateModel(*barInstance);
    if (hasBegun)
        questStarted.NotifyObserversSafe();
}

/// Returns the bar quest that is running. If none is running, returns the ended one that `model` still shows. Null if
/// there is neither.
Ref<StoryQuestInstance> GauntletQuestReactiveModelManager::GetBarQuestInstance() const {
    Ref<StoryQuestInstance> ended;
    for (const Ref<StoryQuestInstance>& instance :
         StoryQuestStoreUtils::GetStoryQuestInstances(UIView::GAUNTLET, TabType::Bar, false)) {
        if (!StoryQuestInstanceExtension::IsEnded(*instance))
            return instance;
        if (model && instance->instanceId == model->QuestInstanceId())
            ended = instance;
    }
    return ended;
}

void GauntletQuestReactiveModelManager::UpdateModel(const StoryQuestInstance& barInstance) {
    const TransactionScope transaction(*model);
    model->Update(barInstance);
    model->Update(GetDayQuestsInstances(barInstance));
}

void GauntletQuestReactiveModelManager::CleanUpModel() {
    questEnded.NotifyObserversSafe();
    model = nullptr;
}

} // namespace Pellory
