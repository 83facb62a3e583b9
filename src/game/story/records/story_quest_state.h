#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// The outcome of a run of a quest or of a stage.
NAMED_ENUM(QuestResult, RESULT_UNSTARTED = -1, RESULT_STARTED = 0, RESULT_READY_FOR_COMPLETION = 1,
           RESULT_COMPLETED = 2, RESULT_FAILED_TIMEOUT = 3, RESULT_FAILED_SHARD_MOVING = 4,
           RESULT_FAILED_ADMIN_ACTION = 5);

/// One run of a quest.
struct StoryQuestInstance : Object {
    int64_t instanceId = 0;
    int questId = 0;
    /// The current stage's run.
    int64_t stageInstanceId = 0;
    std::string entityType;
    int entityId = 0;
    int64_t startDate = 0;
    /// The deadline; none for an endless run.
    std::optional<int64_t> maximumEndDate;
    /// Present once the run has ended.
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

/// The count that one task has reached in one run of its stage.
struct StoryQuestStageInstanceProgression : Object {
    int64_t stageInstanceId = 0;
    int taskId = 0;
    int amount = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageInstanceProgression>& fields);
};

/// By task id.
using TaskProgressions = Dictionary<int, Ref<StoryQuestStageInstanceProgression>>;

/// The history of one quest. Its last start and end drive the cycles and cooldowns.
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

/// How often a choice was taken.
struct StoryQuestStageChoiceResult : Object {
    int choiceId = 0;
    uint64_t count = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<StoryQuestStageChoiceResult>& fields);
};

/// The player's quests, or a change to them. A null entry deletes its row.
struct StoryQuestGameState : Object {
    Dictionary<int64_t, Ref<StoryQuestInstance>> instances;
    Dictionary<int64_t, Ref<StoryQuestStageInstance>> stageInstances;
    /// By stage instance.
    Dictionary<int64_t, std::optional<TaskProgressions>> stageInstanceProgressions;
    Dictionary<int, Ref<StoryQuestResult>> results;
    Dictionary<int, Ref<StoryQuestStageResult>> stageResults;
    Dictionary<int, Ref<StoryQuestStageChoiceResult>> stageChoiceResults;

    static void Describe(Fields<StoryQuestGameState>& fields);
};

/// The answer to starting a quest.
struct StoryQuestGameStatePacket : Object {
    Ref<StoryQuestGameState> storyQuests;

    static void Describe(Fields<StoryQuestGameStatePacket>& fields);
};

} // namespace Pellory
