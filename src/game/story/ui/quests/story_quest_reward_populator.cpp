#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Lists the rewards of a quest. First come the rewards that the player has collected, and then those of the other
/// stages, up to the first stage after which the quest can continue in different ways. The view's arguments are the
/// quest and its instance, which may be null.
class StoryQuestRewardPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override { widgetData["detail_list"] = dataList; }
    void StartRuntimePopulating() override;

    void SetupData();
    void PopulateData();
    std::vector<Ref<StoryQuestStage>> GetStagesUntilBranch();

    Ref<StoryQuest> quest;
    Ref<StoryQuestInstance> questInstance;
    HashSet<int> collectedStageIds;
    /// The stages whose rewards are shown, in the order of the list.
    std::vector<Ref<StoryQuestStage>> rewardStages;
    bool endsInBranch = false;
    ListRef dataList;
};

/// Shows the picture, the title and the description of a task. The view's argument is the `StoryQuestStageTask`.
class StoryQuestTaskDetailPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    Ref<StoryQuestStageTask> task;
};

/// Returns the ids of the possible next stages. In a choice stage, the choices define them.
HashSet<int> NextStageIds(const StoryQuestStage& stage) {
    HashSet<int> ids;
    const auto addIfSet = [&](std::optional<int> id) {
        if (id)
            ids.Add(*id);
    };
    if (const auto* choiceStage = dynamic_cast<const StoryQuestChoiceStage*>(&stage)) {
        for (const Ref<StoryQuestStageChoice>& choice : choiceStage->choices)
            addIfSet(choice->successNextStageId);
    } else {
        addIfSet(stage.successNextStageId);
        addIfSet(stage.failureNextStageId);
    }
    return ids;
}

std::vector<Ref<StoryQuestStageInstance>> CollectedStageInstances(const StoryQuestInstance& instance) {
    auto stageInstances = StoryQuestInstanceExtension::GetAllStageInstances(instance);
    std::erase_if(stageInstances, [](const auto& stageInstance) { return !stageInstance->rewardsCollected; });
    SortBy(stageInstances, &StoryQuestStageInstance::startDate);
    return stageInstances;
}

} // namespace

void StoryQuestRewardPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, quest, questInstance);
}

void StoryQuestRewardPopulator::StartRuntimePopulating() {
    SetupData();
    PopulateData();
}

void StoryQuestRewardPopulator::SetupData() {
    collectedStageIds.Clear();
    rewardStages.clear();
    std::vector<Ref<StoryQuestStageInstance>> collectedStageInstances;
    if (questInstance)
        collectedStageInstances = CollectedStageInstances(*questInstance);
    for (const Ref<StoryQuestStageInstance>& stageInstance : collectedStageInstances) {
        const Ref<StoryQuestStage> stage = StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance);
        if (stage && collectedStageIds.Add(stage->stageId))
            rewardStages.push_back(stage);
    }
    for (const Ref<StoryQuestStage>& stage : GetStagesUntilBranch()) {
        if (!stage->rewards.empty() && !collectedStageIds.Contains(stage->stageId))
            rewardStages.push_back(stage);
    }
}

std::vector<Ref<StoryQuestStage>> StoryQuestRewardPopulator::GetStagesUntilBranch() {
    // Follows the quest only as long as each stage has a single next stage. `endsInBranch` then says whether the last
    // stage has several next stages.
    std::vector<Ref<StoryQuestStage>> path;
    HashSet<int> visited;
    std::optional<int> nextId = quest ? std::optional(quest->startingStageId) : std::nullopt;
    endsInBranch = false;
    while (nextId && visited.Add(*nextId)) {
        const Ref<StoryQuestStage> stage = TechTreeStore::Tables().storyQuestStages[*nextId];
        if (!stage)
            break;
        path.push_back(stage);
        const HashSet<int> nextStageIds = NextStageIds(*stage);
        endsInBranch = nextStageIds.Count() > 1;
        nextId = nextStageIds.Count() == 1 ? std::optional(*nextStageIds.begin()) : std::nullopt;
    }
    return path;
}

void StoryQuestRewardPopulator::PopulateData() {
    dataList.Clear();
    for (const Ref<StoryQuestStage>& stage : rewardStages) {
        dataList.Add(DictionaryRef{{"cell_identifier", "title"},
                                   {"stage_title_text", stage->title},
                                   {"is_collected", collectedStageIds.Contains(stage->stageId)}});
        const ListRef rewards = RewardDetailWidgetDataFactory::PopulateRewardDescriptions(
            /*dataList=*/{}, stage->rewards, /*shouldRemoveHiddenRewards=*/true, /*useSubCellIdentifiers=*/true);
        dataList.Add(DictionaryRef{
            {"cell_identifier", "rewards_scroll"}, {"reward_list", rewards}, {"has_rewards", !rewards.IsEmpty()}});
    }
    if (endsInBranch)
        dataList.Add(DictionaryRef{
            {"cell_identifier", "description"},
            {"description_text", LocalizedString("The rewards ahead depend on the path you choose — choose wisely!")}});
    SetDirty();
}

void StoryQuestTaskDetailPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, task);
}

void StoryQuestTaskDetailPopulator::StartRuntimePopulating() {
    if (!task)
        return;
    // The style may lack a picture.
    widgetData["task_image_address"] = nullptr;
    task->style.CopyTo(widgetData);
    widgetData["task_title_text"] = task->title;
    widgetData["task_description_text"] = task->description;
    SetDirty();
}

const Registration storyQuestRewardPopulator([](TypeRegistry& types) {
    types.Add<StoryQuestRewardPopulator>().Add<StoryQuestTaskDetailPopulator>();
});

} // namespace Pellory
