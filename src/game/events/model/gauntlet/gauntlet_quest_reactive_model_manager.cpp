#include "game/events/model/gauntlet/gauntlet_quest_reactive_model_manager.h"

#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"

namespace Pellory {
namespace {

using Self = GauntletQuestReactiveModelManager;
using Quests = StoryQuestStoreUtils;

constexpr int barViewId = GauntletQuestModel::TabType::Bar;

/// The first run of a bar quest that passes, or null.
Ref<StoryQuestInstance> GetBarQuestInstance(const std::function<bool(const StoryQuestInstance&)>& isWanted) {
    for (const Ref<StoryQuestInstance>& instance : Quests::GetStoryQuestInstances(UIView::GAUNTLET, barViewId, false)) {
        if (isWanted(*instance))
            return instance;
    }
    return nullptr;
}

} // namespace

Self& Self::Instance() {
    if (!TryInstance())
        New<Self>();
    return Singleton::Instance();
}

void Self::Subscribe() {
    observations.Clear();
    StoryQuestListPopulatorUtils::StartRuntimePopulating(observations, {this, &Self::OnQuestsUpdated});
}

void Self::OnQuestsUpdated() {
    // Other quests have other requirements.
    StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements({this, &Self::OnQuestsUpdated});

    const auto isModel = [this](const StoryQuestInstance& instance) {
        return model && model->QuestInstanceId() == instance.instanceId;
    };
    const Ref<StoryQuestInstance> running = GetBarQuestInstance(std::not_fn(&StoryQuestInstanceExtension::IsEnded));
    const Ref<StoryQuestInstance> current = running ? running : GetBarQuestInstance(isModel);
    if (model && !(current && isModel(*current))) {
        model = nullptr;
        questEnded.NotifyObserversSafe();
    }
    if (!current)
        return;
    const bool hasBegun = !model;
    if (hasBegun)
        model = New<GauntletQuestModel>(*current, Quests::GetStoryQuests(UIView::GAUNTLET, barViewId, true).ToVector());
    UpdateModel();
    if (hasBegun)
        questStarted.NotifyObserversSafe();
}

void Self::UpdateModel() {
    const TransactionScope transaction(*model);
    for (const Ref<StoryQuestInstance>& instance : Quests::GetStoryQuestInstances())
        model->Update(*instance);
}

} // namespace Pellory
