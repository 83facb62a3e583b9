/*
 * Turns the data of a quest stage into an object of the class that fits its type. `ChooseStage`
 * finds the type first, `NewStage` creates the object, and the `Describe` methods bind the keys to
 * members. The subclasses inherit the common keys of `StoryQuestStage` and add one list each:
 * tasks, messages or choices. Stages and choices refer to the stage that follows by its id.
 */
#include "game/story/records/story_quest_stage.h"

#include "game/story/records/type_tag.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

// A type that matches none of the three constants gives a plain `StoryQuestStage`, which has the
// common members but no tasks, messages or choices. Code that needs one of these lists must
// therefore check the class.
Draft<StoryQuestStage> NewStage(std::string_view type) {
    if (type == StoryQuestStage::StageType::DIALOGUE)
        return New<StoryQuestDialogueStage>();
    if (type == StoryQuestStage::StageType::TASK)
        return New<StoryQuestTaskStage>();
    if (type == StoryQuestStage::StageType::CHOICE)
        return New<StoryQuestChoiceStage>();
    return New<StoryQuestStage>();
}

// The type must be known before the object exists, so it is looked up in the raw data, under
// either of its two keys. Storing it keeps the original string even for the fallback class: an
// unknown type "PUZZLE" gives a plain stage whose `stageType` is still "PUZZLE".
Ref<StoryQuestStage> ChooseStage(const DictionaryRef& data, ReadContext& context) {
    const auto type = TypeTag::Find<std::string>(data, "stageType", "stage_type", context);
    const auto stage = NewStage(type);
    stage->stageType = type;
    return stage;
}

} // namespace

void StoryQuestStageReward::Describe(Fields<StoryQuestStageReward>& fields) {
    fields.Inherit<Reward>()
        .Add("stage_id", &StoryQuestStageReward::stageId)
        .Add("reward_recipient_type", &StoryQuestStageReward::rewardRecipientType);
}

// `stage_type` and its alias `stageType` lead to the same member and match the two keys that
// `ChooseStage` looks for. `ChooseAmong` lists the three subclasses that `NewStage` can create, so
// keep both in step.
void StoryQuestStage::Describe(Fields<StoryQuestStage>& fields) {
    fields.Add("quest_id", &StoryQuestStage::questId)
        .Add("stage_id", &StoryQuestStage::stageId)
        .Add<TypeTag>("stage_type", &StoryQuestStage::stageType)
        .Add("title", &StoryQuestStage::title)
        .Add("description", &StoryQuestStage::description)
        .Add("style", &StoryQuestStage::style)
        .Add("ui_view", &StoryQuestStage::uiView)
        .Add("ui_view_id", &StoryQuestStage::uiViewId)
        .Add("duration", &StoryQuestStage::duration)
        .Add("success_next_stage_id", &StoryQuestStage::successNextStageId)
        .Add("failure_next_stage_id", &StoryQuestStage::failureNextStageId)
        .Add("story_quest_stage_conversation_id", &StoryQuestStage::storyQuestStageConversationId)
        .Add("rewards", &StoryQuestStage::rewards)
        .Alias<TypeTag>("stageType", &StoryQuestStage::stageType)
        .ChooseAmong<StoryQuestTaskStage, StoryQuestDialogueStage, StoryQuestChoiceStage>(ChooseStage);
}

// Unlike a reward or a message, a task has no `stage_id`, so only the `tasks` list that holds it
// tells which stage it belongs to.
void StoryQuestStageTask::Describe(Fields<StoryQuestStageTask>& fields) {
    fields.Add("task_id", &StoryQuestStageTask::taskId)
        .Add("title", &StoryQuestStageTask::title)
        .Add("description", &StoryQuestStageTask::description)
        .Add("task_group_id", &StoryQuestStageTask::taskGroupId)
        .Add("required", &StoryQuestStageTask::required)
        .Add("amount", &StoryQuestStageTask::amount)
        .Add("requirements", &StoryQuestStageTask::requirements)
        .Add("sort_rank", &StoryQuestStageTask::sortRank)
        .Add("style", &StoryQuestStageTask::style)
        .Add("navigation_hook", &StoryQuestStageTask::navigationHook);
}

void StoryQuestTaskStage::Describe(Fields<StoryQuestTaskStage>& fields) {
    fields.Inherit<StoryQuestStage>().Add("tasks", &StoryQuestTaskStage::tasks);
}

void StoryQuestStageConversationStage::Describe(Fields<StoryQuestStageConversationStage>& fields) {
    fields.Inherit<ConversationStage>().Add("stage_id", &StoryQuestStageConversationStage::stageId);
}

void StoryQuestDialogueStage::Describe(Fields<StoryQuestDialogueStage>& fields) {
    fields.Inherit<StoryQuestStage>().Add("conversation_stages", &StoryQuestDialogueStage::conversationStages);
}

// A choice has its own `success_next_stage_id`, separate from the one of its stage, so the choices
// of one stage can lead to different stages. It has no counterpart for failure.
void StoryQuestStageChoice::Describe(Fields<StoryQuestStageChoice>& fields) {
    fields.Add("choice_id", &StoryQuestStageChoice::choiceId)
        .Add("prerequisites", &StoryQuestStageChoice::prerequisites)
        .Add("costs", &StoryQuestStageChoice::costs)
        .Add("sort_rank", &StoryQuestStageChoice::sortRank)
        .Add("description", &StoryQuestStageChoice::description)
        .Add("success_next_stage_id", &StoryQuestStageChoice::successNextStageId)
        .Add("active", &StoryQuestStageChoice::active);
}

void StoryQuestChoiceStage::Describe(Fields<StoryQuestChoiceStage>& fields) {
    fields.Inherit<StoryQuestStage>().Add("choices", &StoryQuestChoiceStage::choices);
}

} // namespace Pellory
