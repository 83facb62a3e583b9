#include "localserver/story/quest_run.h"

#include "localserver/chat/mail.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/story/conversations.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* deadlineEvent = "story_quest_deadline";
constexpr const char* chosenChoiceKey = "choice_id_chosen";
constexpr const char* nextStageKey = "success_next_stage_id";
constexpr const char* progressKey = "stage_instance_progressions";
constexpr const char* deadlineKey = "maximum_end_date";
constexpr int secondsPerDay = 86'400;
/// A quest or stage with this duration ends at the next midnight.
constexpr int durationOfDailyQuest = secondsPerDay;

bool IsRunning(const Value& run) {
    return run.IsDictionary() && run.Get("end_date").IsNull();
}

/// Returns the player's statistics about a quest, a stage or a choice. Adds them if they are missing.
DictionaryRef StatisticsAbout(const Player& player, const char* statisticsKey, const char* idKey, const Value& id) {
    const DictionaryRef row = DictionaryAt(QuestRows(player, statisticsKey), id.ToString());
    if (row.IsEmpty()) {
        row[idKey] = id;
        row["row_version"] = 0;
    }
    return row;
}

void IncrementCount(const DictionaryRef& statistics, const char* countKey) {
    statistics[countKey] = statistics.Get(countKey).AsOrDefault<int64_t>() + 1;
}

/// Sets the deadline of a quest or a stage. `record` is the player's record of it. Does nothing if `duration` is null.
void SetDeadline(const Player& player, const DictionaryRef& record, const Value& duration) {
    if (duration.IsNull())
        return;
    const int seconds = duration.As<int>();
    const int64_t deadline =
        seconds == durationOfDailyQuest ? player.state.MidnightAfter(player.Now()) : player.Now() + seconds;
    record[deadlineKey] = deadline;
    player.Schedule(deadline, deadlineEvent);
}

const Value& StageRow(const Value& stageId) {
    return World::Table("story_quest_stages").Get(stageId.ToString());
}

const char* CountKeyOf(QuestResult result) {
    return result == QuestResult::Completed ? "completed_count" : "failed_count";
}

/// A group of tasks in a stage. It is done when all its required tasks are done and, if it has optional tasks, at least
/// one of these.
struct TaskGroup {
    bool lacksRequired = false, hasOptional = false, hasDoneOptional = false;

    void Add(bool isRequired, bool isDone) {
        lacksRequired |= isRequired && !isDone;
        hasOptional |= !isRequired;
        hasDoneOptional |= !isRequired && isDone;
    }
    bool IsGroupDone() const { return !lacksRequired && hasOptional == hasDoneOptional; }
};

void CountCall(Call& call, const Player& player) {
    // A call that collects rewards counts as a deed only if there were any.
    const Value* collected = call.answer.Find("collected_rewards");
    if (collected && collected->AsList().IsEmpty())
        return;
    // Clients also "buy" free items, to count how often the player has played a mini game.
    const bool isFreeItem =
        call.Has("item_id") && World::RequireRow("items", call.Int("item_id")).Get("points_cost").IsNull();
    if (isFreeItem)
        return;
    CountForQuests(player, call.request.path);
}

/// Makes sure that the player can repeat a daily quest from the midnight after they have completed it. Clients allow
/// this one day after its "last_started_date". In older saves, and after a change of the system's clock, this could be
/// too late.
void LetDailyQuestsRepeatAtMidnight(const Player& player) {
    for (const auto& [questId, result] : QuestRows(player, "results")) {
        const auto ended = result.Get("last_ended_date").AsOrDefault<int64_t>(),
                   started = result.Get("last_started_date").AsOrDefault<int64_t>();
        const bool isDaily = World::Table("story_quests").Get(questId).Get("duration") == Value(durationOfDailyQuest);
        const bool isRunning = started >= ended;
        if (isDaily && !isRunning)
            result.AsDictionary().Set("last_started_date",
                                      std::min(started, player.state.MidnightAfter(ended) - secondsPerDay));
    }
}

/// Maps each deed to the ids of the tasks that count it. A deed is the path of a call or a key of the table
/// "action_records".
DictionaryRef TaskIdsByDeed() {
    return World::Setting("counted_tasks").AsDictionary();
}

/// Calls `EndIfTimeIsOver` for each of the player's running quests. If this brings rewards, sends a single letter about
/// all of them.
void EndOverdueQuests(const Player& player, const DictionaryRef&) {
    const ListRef rewards;
    // If there are rewards of several quests, the letter has the title of the last one.
    std::string title;
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        const Value& quest = run.Quest();
        for (const Value& reward : run.EndIfTimeIsOver()) {
            rewards.Add(reward);
            title = quest.Get("title").AsOrDefault<std::string>();
        }
    }
    if (!rewards.IsEmpty())
        SendRewardMail(player, title, "We finished all the tasks in time!", rewards);
}

const Feature feature([](Game& game) {
    game.AddEvent(deadlineEvent, EndOverdueQuests);
    game.OnTimeJump([](const Player& player, int64_t seconds) {
        for (const QuestRun& run : seconds > 0 ? QuestRun::RunningOf(player) : std::vector<QuestRun>())
            run.Postpone(seconds);
        LetDailyQuestsRepeatAtMidnight(player);
    });
    for (const std::string& deed : TaskIdsByDeed().Keys()) {
        if (World::Table("action_records").Get(deed).IsNull())
            game.AddReaction(deed, CountCall);
    }
    game.OnLogin([](Call& call) {
        for (const char* kind : {"instances", "stage_instances"})
            call.DropNullsAtLogin(QuestRows(call.Caller(), kind));
    });
    game.OnStart(LetDailyQuestsRepeatAtMidnight);
});

} // namespace

DictionaryRef QuestRows(const Player& player, std::string_view kind) {
    return DictionaryAt(player.Rows("story_quests"), kind);
}

void CountForQuests(const Player& player, const std::string& deed) {
    for (const QuestRun& run : QuestRun::RunningOf(player))
        run.CountDeedForTasks(deed);
}

QuestRun::QuestRun(const Player& player, int instanceId) : player(player) {
    const Value& found = QuestRows(player, "instances").Get(ToText(instanceId));
    if (!IsRunning(found))
        throw Refusal("This quest has already ended.");
    run = found.AsDictionary();
}

std::vector<QuestRun> QuestRun::RunningOf(const Player& player) {
    std::vector<QuestRun> runs;
    for (const auto& [id, run] : QuestRows(player, "instances")) {
        if (IsRunning(run))
            runs.push_back({player, run.AsDictionary()});
    }
    return runs;
}

void QuestRun::RemoveRuns(const Player& player, const Value& questId) {
    const DictionaryRef stages = QuestRows(player, "stage_instances");
    for (auto& [runId, run] : QuestRows(player, "instances")) {
        if (run.Get("quest_id") != questId)
            continue;
        for (auto& [stageRunId, stageRun] : stages) {
            if (stageRun.Get("quest_instance_id") != run.Get("instance_id"))
                continue;
            stageRun = nullptr;
            // The client removes a stage's progress together with the stage. So the progress is simply removed here,
            // without a null that would tell the client to remove it.
            QuestRows(player, progressKey).Remove(stageRunId);
        }
        run = nullptr;
    }
}

void QuestRun::Start(const Player& player, const Value& quest) {
    const Value& questId = quest.Get("quest_id");
    // Only the latest run of a quest is kept. The statistics in "results" also count the earlier ones.
    RemoveRuns(player, questId);
    const int id = player.state.NextNumber("story_quest");
    const DictionaryRef row{
        {"instance_id", id},        {"quest_id", questId},        {"entity_type", quest.Get("entity_type")},
        {"entity_id", player.Id()}, {"start_date", player.Now()}, {"result", QuestResult::Started},
        {"row_version", 0}};
    QuestRows(player, "instances").Set(ToText(id), row);
    const DictionaryRef statistics = StatisticsAbout(player, "results", "quest_id", questId);
    IncrementCount(statistics, "started_count");
    statistics["last_started_date"] = player.Now();
    SetDeadline(player, row, quest.Get("duration"));
    QuestRun(player, row).EnterStage(quest.Get("starting_stage_id"));
}

DictionaryRef QuestRun::StageRun() const {
    return QuestRows(player, "stage_instances").At(run.At("stage_instance_id").ToString()).AsDictionary();
}

const Value& QuestRun::Stage() const {
    return StageRow(StageRun().At("stage_id"));
}

const Value& QuestRun::Quest() const {
    return World::Table("story_quests").Get(run.At("quest_id").ToString());
}

bool QuestRun::IsStageReady() const {
    const DictionaryRef stageRun = StageRun();
    if (stageRun.At("result") == Value(QuestResult::ReadyForCompletion))
        return true;
    if (Stage().Get("stage_type") == Value("CHOICE"))
        return !stageRun.Get(chosenChoiceKey).IsNull();
    if (Stage().Get("stage_type") != Value("TASK"))
        return true;
    Dictionary<std::string, TaskGroup> groups;
    for (const Value& task : Stage().Get("tasks").AsList())
        groups[task.Get("task_group_id").ToString()].Add(task.Get("required").AsOr(false), IsTaskDone(task));
    // The groups are alternatives, so one of them is enough.
    return std::ranges::any_of(groups, [](const auto& group) { return group.value.IsGroupDone(); });
}

bool QuestRun::IsTaskDone(const Value& task) const {
    const int amount = task.Get("amount").AsOr(0);
    const bool isCounted = amount > 0;
    return isCounted ? ProgressOf(task) >= amount : AreMet(player, task.Get("requirements"));
}

int QuestRun::ProgressOf(const Value& task) const {
    const Value& tasks = QuestRows(player, progressKey).Get(run.At("stage_instance_id").ToString());
    return tasks.Get(task.Get("task_id").ToString()).Get("amount").AsOr(0);
}

void QuestRun::Postpone(int64_t seconds) const {
    const bool endsAtMidnight = Quest().Get("duration") == Value(durationOfDailyQuest);
    if (endsAtMidnight)
        return;
    for (const DictionaryRef& record : {run, StageRun()}) {
        if (record.Get(deadlineKey).IsNull())
            continue;
        // Moves the start date together with the end, so that progress bars stay where they were. The start date of a
        // gauntlet isn't moved. Clients hide the gauntlet's quests that ended before this date, and would hide more of
        // them if it were later.
        if (Quest().Get("ui_view") != Value("GAUNTLET"))
            record["start_date"] = record.At("start_date").As<int64_t>() + seconds;
        record[deadlineKey] = record.At(deadlineKey).As<int64_t>() + seconds;
        player.Schedule(record.At(deadlineKey).As<int64_t>(), deadlineEvent);
    }
}

void QuestRun::EnterStage(const Value& stageId) const {
    const int id = player.state.NextNumber("story_quest_stage");
    const DictionaryRef stageRun{{"instance_id", id},
                                 {"quest_instance_id", run.At("instance_id")},
                                 {"stage_id", stageId},
                                 {"start_date", player.Now()},
                                 {"result", QuestResult::Started},
                                 {"rewards_collected", false},
                                 {"row_version", 0}};
    QuestRows(player, "stage_instances").Set(ToText(id), stageRun);
    run["stage_instance_id"] = id;
    IncrementCount(StatisticsAbout(player, "stage_results", "stage_id", stageId), "started_count");
    SetDeadline(player, stageRun, Stage().Get("duration"));
}

void QuestRun::Choose(int choiceId) const {
    for (const Value& choice : Stage().Get("choices").AsOrDefault<ListRef>()) {
        if (choice.Get("choice_id") != Value(choiceId) || !choice.Get("active").AsOr(false))
            continue;
        if (!StageRun().Get(chosenChoiceKey).IsNull())
            throw Refusal("You've already made your choice.");
        RequireMet(player, choice.Get("prerequisites"));
        for (const Value& cost : choice.Get("costs").AsOrDefault<ListRef>())
            Charge(player, Reward::Read(cost));
        StageRun()[chosenChoiceKey] = choiceId;
        IncrementCount(StatisticsAbout(player, "stage_choice_results", "choice_id", choiceId), "count");
        return;
    }
    throw Refusal("You can't choose this any more, because the story has continued.");
}

/// Returns the record of a stage that the player has ended in this run. Null if there is none.
Value QuestRun::EndedStage(const Value& stageId) const {
    for (const auto& [id, stageRun] : QuestRows(player, "stage_instances")) {
        if (stageRun.Get("quest_instance_id") == run.At("instance_id") && stageRun.Get("stage_id") == stageId &&
            !stageRun.Get("end_date").IsNull())
            return stageRun;
    }
    return {};
}

/// Returns the id of the stage that follows `stageId`. It can depend on the player's choice, or on whether they ran out
/// of time.
Value QuestRun::StageAfter(const Value& stageId) const {
    const Value &stage = StageRow(stageId), endedStage = EndedStage(stageId);
    if (endedStage.Get("result") == Value(QuestResult::FailedTimeout))
        return stage.Get("failure_next_stage_id");
    for (const Value& choice : stage.Get("choices").AsOrDefault<ListRef>()) {
        if (choice.Get("choice_id") == endedStage.Get(chosenChoiceKey) && !choice.Get(nextStageKey).IsNull())
            return choice.Get(nextStageKey);
    }
    return stage.Get(nextStageKey);
}

/// Returns the id of the stage that comes next, or null. `StageRun` must still be the stage that has just ended.
///
/// Goes through the quest from its start, because an update of the server may have added stages since the player began
/// it. Some of them are skipped.
Value QuestRun::NextStageId() const {
    const auto isDialogue = [](const Value& id) { return StageRow(id).Get("stage_type") == Value("DIALOGUE"); };
    std::vector<Value> stagesNotEnded;
    bool hasFoundEndedStage = false;
    for (Value id = Quest().Get("starting_stage_id"); !id.IsNull(); id = StageAfter(id)) {
        if (EndedStage(id).IsNull()) {
            stagesNotEnded.push_back(id);
            continue;
        }
        // The player has ended this stage, so the ones in `stagesNotEnded` are new. Before the first ended stage, skips
        // all of them. Between ended stages, skips only dialogues, because they would be about what the player has
        // already done.
        if (hasFoundEndedStage)
            std::erase_if(stagesNotEnded, isDialogue);
        else
            stagesNotEnded.clear();
        hasFoundEndedStage = true;
    }
    // If the loop has found no ended stage, an update has removed the stage that the player has just ended from the
    // quest. The table of stages still contains this stage, with the id of the one that follows.
    if (!hasFoundEndedStage)
        return StageAfter(StageRun().At("stage_id"));
    return stagesNotEnded.empty() ? Value() : stagesNotEnded.front();
}

ListRef QuestRun::CompleteStage() const {
    if (!IsStageReady())
        throw Refusal("You haven't finished all the tasks yet.");
    const ListRef rewards = GrantAll(player, Stage().Get("rewards"));
    StageRun()["rewards_collected"] = true;
    if (const auto conversation = Stage().Get("story_quest_stage_conversation_id").TryAs<int>())
        OfferConversation(player, *conversation);
    EndStageAndContinue(QuestResult::Completed);
    return rewards;
}

void QuestRun::CountDeedForTasks(const std::string& deed) const {
    const ListRef countingTaskIds = TaskIdsByDeed().Get(deed).AsOrDefault<ListRef>();
    for (const Value& task : Stage().Get("tasks").AsOrDefault<ListRef>()) {
        const bool countsDeed = std::ranges::count(countingTaskIds, task.Get("task_id")) > 0;
        if (countsDeed && !IsTaskDone(task))
            SetProgress(task, ProgressOf(task) + 1);
    }
}

void QuestRun::SetProgress(const Value& task, int amount) const {
    const std::string stageRunId = run.At("stage_instance_id").ToString(), taskId = task.Get("task_id").ToString();
    const DictionaryRef progress = DictionaryAt(DictionaryAt(QuestRows(player, progressKey), stageRunId), taskId);
    progress["stage_instance_id"] = run.At("stage_instance_id");
    progress["task_id"] = task.Get("task_id");
    progress["amount"] = std::min(amount, task.Get("amount").As<int>());
    // Adds the version to a new row. The server then increases it with each change.
    progress["row_version"] = progress.Get("row_version").AsOr(0);
}

ListRef QuestRun::EndIfTimeIsOver() const {
    const auto isTimeOver = [&](const DictionaryRef& record) {
        return record.Get(deadlineKey).AsOr(INT64_MAX) <= player.Now();
    };
    if (isTimeOver(run)) {
        // The player can't collect the stage's rewards any more, so they get them now if the stage is ready.
        const bool isReady = IsStageReady();
        const QuestResult result = isReady ? QuestResult::Completed : QuestResult::FailedTimeout;
        const ListRef rewards = isReady ? GrantAll(player, Stage().Get("rewards")) : ListRef();
        StageRun()["rewards_collected"] = isReady;
        EndStage(result);
        const bool wasLastStage = NextStageId().IsNull();
        End(wasLastStage ? result : QuestResult::FailedTimeout);
        return rewards;
    }
    if (isTimeOver(StageRun()) && IsStageReady())
        StageRun()["result"] = QuestResult::ReadyForCompletion;
    else if (isTimeOver(StageRun()))
        EndStageAndContinue(QuestResult::FailedTimeout);
    return {};
}

void QuestRun::EndStage(QuestResult result) const {
    StageRun()["result"] = result;
    StageRun()["end_date"] = player.Now();
    IncrementCount(StatisticsAbout(player, "stage_results", "stage_id", StageRun().At("stage_id")), CountKeyOf(result));
}

void QuestRun::EndStageAndContinue(QuestResult result) const {
    EndStage(result);
    const Value next = NextStageId();
    if (next.IsNull())
        End(result);
    else
        EnterStage(next);
}

void QuestRun::End(QuestResult result) const {
    run["result"] = result;
    run["end_date"] = player.Now();
    const DictionaryRef statistics = StatisticsAbout(player, "results", "quest_id", run.At("quest_id"));
    IncrementCount(statistics, CountKeyOf(result));
    // Clients let the player repeat a daily quest one day after its start. It must be possible from the quest's
    // deadline, so the saved start is at least the duration, one day, before it. For other quests, the deadline minus
    // the duration is normally the actual start.
    auto startForClients = statistics.At("last_started_date").As<int64_t>();
    if (const auto deadline = run.Get(deadlineKey).TryAs<int64_t>())
        startForClients = std::min(startForClients, *deadline - Quest().Get("duration").AsOrDefault<int64_t>());
    statistics["last_started_date"] = startForClients;
    // The end must be later than the start. If both dates were the same, clients would think that the quest is still
    // running.
    statistics["last_ended_date"] = std::max(player.Now(), startForClients + 1);
}

} // namespace LocalServer
