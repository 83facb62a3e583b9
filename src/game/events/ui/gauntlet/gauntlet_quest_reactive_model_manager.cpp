#include "game/events/ui/gauntlet/gauntlet_quest_reactive_model_manager.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"

namespace Pellory {
namespace {

using TabType = GauntletQuestModel::TabType;

bool IsBarQuest(const Ref<StoryQuest>& quest) {
    return quest && quest->uiView == UIView::GAUNTLET && quest->uiViewId == TabType::Bar;
}

/// Whether `dayQuest` belongs to the same gauntlet as the bar quest `barQuestId`. This is so if its
/// `viewingPrerequisites` name this bar quest, or no bar quest at all.
bool BelongsToGauntlet(const StoryQuest& dayQuest, int barQuestId) {
    bool namesThisBarQuest = false;
    bool namesAnotherBarQuest = false;
    const auto checkNamedQuest = [&](const BasicPrerequisite& rule) {
        const Ref<StoryQuest>& namedQuest = TechTreeStore::Tables().storyQuests[rule.prerequisiteId.value_or(0)];
        if (!IsBarQuest(namedQuest))
            return;
        if (namedQuest->questId == barQuestId)
            namesThisBarQuest = true;
        else
            namesAnotherBarQuest = true;
    };
    // Doesn't check whether a prerequisite is about quests. So any other id that equals that of a bar quest counts,
    // too.
    if (dayQuest.viewingPrerequisites) {
        for (const auto& [group, rules] : dayQuest.viewingPrerequisites->prerequisites)
            rules->ForEachLeaf(checkNamedQuest);
    }
    return namesThisBarQuest || !namesAnotherBarQuest;
}

std::vector<Ref<StoryQuest>> GetDayQuests(int barQuestId) {
    auto quests =
        StoryQuestStoreUtils::GetStoryQuests(UIView::GAUNTLET, /*uiViewId=*/TabType::Bar, /*excludeViewId=*/true)
            .ToVector();
    std::erase_if(quests, [&](const Ref<StoryQuest>& quest) { return !BelongsToGauntlet(*quest, barQuestId); });
    return quests;
}

/// Each day of a gauntlet has its own quests. Returns the instances of these quests. Leaves out those that had ended
/// before the gauntlet began, because they belong to an earlier gauntlet.
std::vector<Ref<StoryQuestInstance>> GetDayQuestsInstances(const StoryQuestInstance& barInstance) {
    // All quests of a gauntlet belong to a day, except the bar quest.
    auto instances = StoryQuestStoreUtils::GetStoryQuestInstances(UIView::GAUNTLET, /*uiViewId=*/TabType::Bar,
                                                                  /*excludeViewId=*/true)
                         .ToVector();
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
    // Replaces the observers of the prerequisites, because the quests may have changed, and each has its own
    // prerequisites.
    StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements(
        {this, &GauntletQuestReactiveModelManager::OnQuestsUpdated});

    const Ref<StoryQuestInstance> barInstance = GetBarQuestInstance();
    const bool isSameGauntlet = model && barInstance && barInstance->instanceId == model->QuestInstanceId();
    if (model && !isSameGauntlet)
        CleanUpModel();
    if (!barInstance)
        return;
    if (!isSameGauntlet)
        model = New<GauntletQuestModel>(*barInstance, GetDayQuests(barInstance->questId));
    UpdateModel(*barInstance);
    if (!isSameGauntlet)
        questStarted.NotifyObserversSafe();
}

/// Returns the bar quest that is running. If none is running, returns the ended one that `model` still shows. Null if
/// there is neither.
Ref<StoryQuestInstance> GauntletQuestReactiveModelManager::GetBarQuestInstance() const {
    // The bar quest is the only quest of a gauntlet with the `uiViewId` `TabType::Bar`.
    Ref<StoryQuestInstance> endedInstance;
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances(
             UIView::GAUNTLET, /*uiViewId=*/TabType::Bar, /*excludeViewId=*/false)) {
        if (!StoryQuestInstanceExtension::IsEnded(*instance))
            return instance;
        if (model && instance->instanceId == model->QuestInstanceId())
            endedInstance = instance;
    }
    return endedInstance;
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
