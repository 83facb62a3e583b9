/*
 * Creates, updates and drops the single gauntlet model as the player's quests change. `Subscribe`
 * registers `OnQuestsUpdated`, which looks up the current bar run, drops a model that belongs to
 * another run, builds a new one if needed and then updates it.
 */
#include "game/events/model/gauntlet/gauntlet_quest_reactive_model_manager.h"

#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"

namespace Pellory {
namespace {

using TabType = GauntletQuestModel::TabType;

// This passes `true` where `GetBarQuestInstance` passes `false` for the same view and type: here
// the result supplies the day quests, there the bar quest.
std::vector<Ref<StoryQuest>> GetDayQuests() {
    return StoryQuestStoreUtils::GetStoryQuests(UIView::GAUNTLET, TabType::Bar, true).ToVector();
}

std::vector<Ref<StoryQuestInstance>> GetDayQuestsInstances() {
    return StoryQuestStoreUtils::GetStoryQuestInstances(UIView::GAUNTLET, TabType::Bar, true).ToVector();
}

} // namespace

GauntletQuestReactiveModelManager& GauntletQuestReactiveModelManager::Instance() {
    // The result of `New` is dropped, so construction itself must make the object available to
    // `Singleton::Instance`.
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
    // Other quests have other requirements.
    StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements(
        {this, &GauntletQuestReactiveModelManager::OnQuestsUpdated});

    const Ref<StoryQuestInstance> barInstance = GetBarQuestInstance();
    // The model is tied to one run. If the run has vanished or another has replaced it, the old
    // model must go before a new one can be built below.
    if (model && !(barInstance && barInstance->instanceId == model->QuestInstanceId()))
        CleanUpModel();
    if (!barInstance)
        return;
    const bool hasBegun = !model;
    if (hasBegun)
        model = New<GauntletQuestModel>(*barInstance, GetDayQuests());
    UpdateModel(*barInstance);
    // Observers are told only after `UpdateModel`, so they find the new model already filled with
    // progress.
    if (hasBegun)
        questStarted.NotifyObserversSafe();
}

/// The one that runs, or else that of the model, which may be over; null when there is neither.
Ref<StoryQuestInstance> GauntletQuestReactiveModelManager::GetBarQuestInstance() const {
    Ref<StoryQuestInstance> ended;
    for (const Ref<StoryQuestInstance>& instance :
         StoryQuestStoreUtils::GetStoryQuestInstances(UIView::GAUNTLET, TabType::Bar, false)) {
        // A running gauntlet wins at once. If run 7 of the model has ended and run 9 is under way,
        // the result is 9 and the model gets replaced. If only run 7 is left, the model stays.
        // Without a model an ended run is ignored, so none is built for it.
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
    model->Update(GetDayQuestsInstances());
}

void GauntletQuestReactiveModelManager::CleanUpModel() {
    questEnded.NotifyObserversSafe();
    model = nullptr;
}

} // namespace Pellory
