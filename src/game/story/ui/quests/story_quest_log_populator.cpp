/*
 * Builds the transcript of one quest run as a flat list of cells: spoken lines, then for each
 * decision the player's answer and its cost. The view receives a quest instance as its argument,
 * puts one list into the widget data, and refills that same list on each update. A run that has
 * ended is drawn once, while one still in progress is redrawn whenever its record in the store
 * changes. The rewards button reads the same instance, so it works from the record that was last
 * drawn.
 */
#include "engine/data/type_registry.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/stores/user_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/records/story_quest_state.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"

namespace Pellory {
namespace {

/// Shows the dialogues and the player's choices in one run of a quest. The view's argument is the `StoryQuestInstance`.
class StoryQuestLogPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

    void OnQuestInstanceUpdate();
    void OnViewRewards() const;

    // Starts as the view's argument. Each update replaces it with the store's record, if there
    // still is one.
    Ref<StoryQuestInstance> questInstance;
    ListRef logDataList;
};

// `name` and `avatar` are values rather than strings because a choice stage passes on whatever its
// style dictionary contains.
void AddMessage(const ListRef& cells, const Value& name, const std::string& text, const Value& avatar) {
    cells.Add(DictionaryRef{
        {"cell_identifier", "quest_giver"}, {"name_text", name}, {"dialogue_text", text}, {"avatar_address", avatar}});
}

void AddDialogue(const ListRef& cells, const StoryQuestDialogueStage& stage) {
    for (const Ref<StoryQuestStageConversationStage>& line : stage.conversationStages)
        AddMessage(cells, line->characterName, line->stageMessage, line->style.Get("quest_giver_image_address"));
}

// A stage gives up to three cells: the question, the chosen answer and its cost. With a
// description but no `choiceId`, as when the player has yet to decide, only the question appears.
void AddChoice(const ListRef& cells, const StoryQuestChoiceStage& stage, std::optional<int> choiceId) {
    if (!stage.description.empty())
        AddMessage(cells, stage.style.Get("quest_giver_name_text"), stage.description,
                   stage.style.Get("quest_giver_image_address"));
    const auto choice = choiceId ? StoryQuestChoiceStageExtension::GetChoice(stage, *choiceId) : nullptr;
    // This also covers an id that the stage's choices no longer contain: the question stays
    // without an answer.
    if (!choice)
        return;
    const Ref<User> player = UserStore::Instance().GetGameUser();
    // Avatar id 0 stands in when there is no user record.
    cells.Add(DictionaryRef{{"cell_identifier", "choice_dialogue"},
                            {"choice_text", choice->description},
                            {"avatar", AvatarWidgetPopulator::PopulateWidgetData(player ? player->avatarId : 0)}});
    const DictionaryRef costCell{{"cell_identifier", "choice_made"}};
    StoryQuestWidgetDataPopulator::PopulateChoiceCost(costCell, *choice);
    cells.Add(costCell);
}

} // namespace

void StoryQuestLogPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, questInstance);
}

void StoryQuestLogPopulator::RuntimeInitialize() {
    // The list is put into the widget data only here, so later updates must change this list and
    // not assign a new one.
    widgetData["log_list"] = logDataList;
    AddCallback("on_rewards", [this] { OnViewRewards(); });
}

void StoryQuestLogPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_rewards", [] { RewardService::RevealRewards(/*rewards=*/{}, RewardRevealType::REWARD_SUMMARY); });
}

void StoryQuestLogPopulator::StartRuntimePopulating() {
    if (!questInstance)
        return;
    // An ended run is drawn without an observer, so later changes to its record don't redraw the
    // log.
    if (StoryQuestInstanceExtension::IsEnded(*questInstance))
        return OnQuestInstanceUpdate();
    CallNowAndOnChange(&StoryQuestLogPopulator::OnQuestInstanceUpdate,
                       KeyIn(StoryQuestStore::Instance().storyQuestInstances, questInstance->instanceId));
}

// If the store lacks the instance while the log is still empty, as on a first draw, the log is
// built from the instance already held.
void StoryQuestLogPopulator::OnQuestInstanceUpdate() {
    // If the server has deleted the quest instance, the log that is already shown stays.
    if (const auto current = StoryQuestStore::Instance().storyQuestInstances.Get(questInstance->instanceId))
        questInstance = current;
    else if (!logDataList.IsEmpty())
        return;
    const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*questInstance);
    const Ref<StoryQuestStage> stage = StoryQuestUtils::GetCurrentStage(quest, questInstance).stage;
    if (quest)
        StoryQuestWidgetDataPopulator::PopulateStoryQuest(widgetData, quest, questInstance);
    const bool isCompleted = StoryQuestInstanceExtension::IsCompleted(*questInstance);
    widgetData["is_completed"] = isCompleted;
    widgetData["is_failed"] = StoryQuestInstanceExtension::IsFailed(*questInstance);
    // The player receives the rewards of the last stage when the quest is completed.
    widgetData["has_collected_rewards"] = isCompleted && stage && !stage->rewards.empty();

    // Without this, each update would append the whole transcript again.
    logDataList.Clear();
    for (const auto& stageInstance : StoryQuestInstanceExtension::GetAllStageInstances(*questInstance)) {
        const Ref<StoryQuestStage> pastStage = StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance);
        // A stage that is neither a choice nor a dialogue adds no cells.
        if (const auto choice = pastStage.As<StoryQuestChoiceStage>())
            AddChoice(logDataList, *choice, stageInstance->choiceIdChosen);
        else if (const auto dialogue = pastStage.As<StoryQuestDialogueStage>())
            AddDialogue(logDataList, *dialogue);
    }
    SetDirty();
}

// Gathers the rewards of each stage marked as collected, so it also works partway through a run.
// If two collected stages have 2 and 1 rewards and a third is uncollected, `MergeRewards` receives
// 3 entries.
void StoryQuestLogPopulator::OnViewRewards() const {
    std::vector<Ref<Reward>> collectedRewards;
    for (const auto& stageInstance : StoryQuestInstanceExtension::GetAllStageInstances(*questInstance)) {
        if (!stageInstance->rewardsCollected)
            continue;
        if (const auto stage = StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance))
            collectedRewards.insert(collectedRewards.end(), stage->rewards.begin(), stage->rewards.end());
    }
    RewardService::RevealRewards(RewardService::MergeRewards(collectedRewards), RewardRevealType::REWARD_SUMMARY);
}

const Registration storyQuestLogPopulator([](TypeRegistry& types) { types.Add<StoryQuestLogPopulator>(); });

} // namespace Pellory
