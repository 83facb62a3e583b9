/*
 * Binds the field names of the quest state records to their C++ members. The rows refer to each
 * other by id instead of holding references: a quest instance names its current stage instance,
 * and a stage instance names its quest instance. `StoryQuestGameState` gathers the rows in
 * dictionaries, and the packet wraps that state. The strings are the names used in the data, so a
 * member can be renamed freely, but a changed string no longer matches.
 */
#include "game/story/records/story_quest_state.h"

#include "runtime/fields.h"

namespace Pellory {

// `stage_instance_id` is the id of a run, not of a stage definition. To get from a quest's run to
// the definition of its stage, look up the stage instance first and take its `stageId`.
void StoryQuestInstance::Describe(Fields<StoryQuestInstance>& fields) {
    fields.Add("instance_id", &StoryQuestInstance::instanceId)
        .Add("quest_id", &StoryQuestInstance::questId)
        .Add("stage_instance_id", &StoryQuestInstance::stageInstanceId)
        .Add("entity_type", &StoryQuestInstance::entityType)
        .Add("entity_id", &StoryQuestInstance::entityId)
        .Add("start_date", &StoryQuestInstance::startDate)
        .Add("maximum_end_date", &StoryQuestInstance::maximumEndDate)
        .Add("end_date", &StoryQuestInstance::endDate)
        .Add("result", &StoryQuestInstance::result)
        .Add("row_version", &StoryQuestInstance::rowVersion);
}

// `instance_id` is the stage's own run and `quest_instance_id` leads back to the quest's run. Both
// are 64-bit integers, so the compiler wouldn't notice if they were swapped.
void StoryQuestStageInstance::Describe(Fields<StoryQuestStageInstance>& fields) {
    fields.Add("instance_id", &StoryQuestStageInstance::instanceId)
        .Add("quest_instance_id", &StoryQuestStageInstance::questInstanceId)
        .Add("stage_id", &StoryQuestStageInstance::stageId)
        .Add("start_date", &StoryQuestStageInstance::startDate)
        .Add("maximum_end_date", &StoryQuestStageInstance::maximumEndDate)
        .Add("end_date", &StoryQuestStageInstance::endDate)
        .Add("choice_id_chosen", &StoryQuestStageInstance::choiceIdChosen)
        .Add("result", &StoryQuestStageInstance::result)
        .Add("rewards_collected", &StoryQuestStageInstance::rewardsCollected)
        .Add("row_version", &StoryQuestStageInstance::rowVersion);
}

// There is no instance id here. The stage instance and the task identify the row together: the
// progress of task 7 in stage instance 40 is found under 40 and then 7 in
// `stageInstanceProgressions`.
void StoryQuestStageInstanceProgression::Describe(Fields<StoryQuestStageInstanceProgression>& fields) {
    fields.Add("stage_instance_id", &StoryQuestStageInstanceProgression::stageInstanceId)
        .Add("task_id", &StoryQuestStageInstanceProgression::taskId)
        .Add("amount", &StoryQuestStageInstanceProgression::amount)
        .Add("row_version", &StoryQuestStageInstanceProgression::rowVersion);
}

// The row belongs to the quest's definition, not to one run, so its counts cover all runs.
void StoryQuestResult::Describe(Fields<StoryQuestResult>& fields) {
    fields.Add("quest_id", &StoryQuestResult::questId)
        .Add("started_count", &StoryQuestResult::startedCount)
        .Add("last_started_date", &StoryQuestResult::lastStartedDate)
        .Add("last_ended_date", &StoryQuestResult::lastEndedDate)
        .Add("completed_count", &StoryQuestResult::completedCount)
        .Add("failed_count", &StoryQuestResult::failedCount)
        .Add("row_version", &StoryQuestResult::rowVersion);
}

void StoryQuestStageResult::Describe(Fields<StoryQuestStageResult>& fields) {
    fields.Add("stage_id", &StoryQuestStageResult::stageId)
        .Add("started_count", &StoryQuestStageResult::startedCount)
        .Add("completed_count", &StoryQuestStageResult::completedCount)
        .Add("failed_count", &StoryQuestStageResult::failedCount)
        .Add("row_version", &StoryQuestStageResult::rowVersion);
}

void StoryQuestStageChoiceResult::Describe(Fields<StoryQuestStageChoiceResult>& fields) {
    fields.Add("choice_id", &StoryQuestStageChoiceResult::choiceId)
        .Add("count", &StoryQuestStageChoiceResult::count)
        .Add("row_version", &StoryQuestStageChoiceResult::rowVersion);
}

// `stage_instance_progressions` has two levels, and null can occur on both: an outer null removes
// the progress of a whole stage instance, an inner null that of a single task. An empty inner
// dictionary is not the same as null.
void StoryQuestGameState::Describe(Fields<StoryQuestGameState>& fields) {
    fields.Add("instances", &StoryQuestGameState::instances)
        .Add("stage_instances", &StoryQuestGameState::stageInstances)
        .Add("stage_instance_progressions", &StoryQuestGameState::stageInstanceProgressions)
        .Add("results", &StoryQuestGameState::results)
        .Add("stage_results", &StoryQuestGameState::stageResults)
        .Add("stage_choice_results", &StoryQuestGameState::stageChoiceResults);
}

void StoryQuestGameStatePacket::Describe(Fields<StoryQuestGameStatePacket>& fields) {
    fields.Add("story_quests", &StoryQuestGameStatePacket::storyQuests);
}

} // namespace Pellory
