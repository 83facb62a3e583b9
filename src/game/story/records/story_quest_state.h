#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// The state or the result of a quest instance or a stage instance.
NAMED_ENUM(QuestResult, RESULT_UNSTARTED = -1, RESULT_STARTED = 0, RESULT_READY_FOR_COMPLETION = 1,
           RESULT_COMPLETED = 2, RESULT_FAILED_TIMEOUT = 3, RESULT_FAILED_SHARD_MOVING = 4,
           RESULT_FAILED_ADMIN_ACTION = 5);

/// One run of a quest.
struct StoryQuestInstance : Object {
    int64_t instanceId = 0;
    int questId = 0;
    /// The id of the current stage's instance.
    int64_t stageInstanceId = 0;
    std::string entityType;
    int entityId = 0;
    int64_t startDate = 0;
    /// When the time for the run is over. Null if the run has no time limit.
    std::optional<int64_t> maximumEndDate;
    /// When the run has ended. Null while it is running.
    std::optional<int64_t> endDate;
    QuestResult result = QuestResult::RESULT_STARTED;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestInstance>& fields);
};

/// One run of a stage.
struct StoryQuestStageInstance : Object {
    int64_t instanceId = 0;
    int64_t questInstanceId = 0;
    int stageId = 0;
    int64_t startDate = 0;
    std::optional<int64_t> maximumEndDate;
    std::optional<int64_t> endDate;
    std::optional<int> choiceIdChosen;
    QuestResult result = QuestResult::RESULT_STARTED;
    bool rewardsCollected = false;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageInstance>& fields);
};

/// The progress of one task in one run of its stage.
struct StoryQuestStageInstanceProgression : Object {
    int64_t stageInstanceId = 0;
    int taskId = 0;
    int amount = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageInstanceProgression>& fields);
};

/// Maps the id of each task to its progress.
using TaskProgressions = Dictionary<int, Ref<StoryQuestStageInstanceProgression>>;

/// How often the player has played a quest, and when the last run began and ended. From these dates, the client
/// calculates when the player can start the quest again.
struct StoryQuestResult : Object {
    int questId = 0;
    uint64_t startedCount = 0;
    std::optional<int64_t> lastStartedDate;
    std::optional<int64_t> lastEndedDate;
    uint64_t completedCount = 0;
    uint64_t failedCount = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestResult>& fields);
};

struct StoryQuestStageResult : Object {
    int stageId = 0;
    uint64_t startedCount = 0;
    uint64_t completedCount = 0;
    uint64_t failedCount = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageResult>& fields);
};

/// How often the player has chosen a certain option.
struct StoryQuestStageChoiceResult : Object {
    int choiceId = 0;
    uint64_t count = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageChoiceResult>& fields);
};

/// The player's quests, or changes to them. In all dictionaries, the value null means that the row is deleted.
struct StoryQuestGameState : Object {
    Dictionary<int64_t, Ref<StoryQuestInstance>> instances;
    Dictionary<int64_t, Ref<StoryQuestStageInstance>> stageInstances;
    /// Maps the id of each stage instance to the progress of its tasks.
    Dictionary<int64_t, std::optional<TaskProgressions>> stageInstanceProgressions;
    Dictionary<int, Ref<StoryQuestResult>> results;
    Dictionary<int, Ref<StoryQuestStageResult>> stageResults;
    Dictionary<int, Ref<StoryQuestStageChoiceResult>> stageChoiceResults;

    static void Describe(Fields<StoryQuestGameState>& fields);
};

/// The answer to a call that starts quests.
struct StoryQuestGameStatePacket : Object {
    Ref<StoryQuestGameState> storyQuests;

    static void Describe(Fields<StoryQuestGameStatePacket>& fields);
};

} // namespace Pellory
