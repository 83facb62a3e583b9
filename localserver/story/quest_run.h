#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class QuestResult { Started = 0, ReadyForCompletion = 1, Completed = 2, FailedTimeout = 3 };

/// Returns one of the dictionaries in the player's "story_quests", such as "instances".
DictionaryRef QuestRows(const Player& player, std::string_view kind);

/// Counts a deed for all tasks that ask for it. `deed` is the path of a call or a key of the table "action_records".
void CountForQuests(const Player& player, const std::string& deed);

/// A story quest that a player is doing. It leads from one stage to the next.
class QuestRun {
public:
    /// Finds a run by its id. Refuses the call if this player has no such run, or if it has ended.
    QuestRun(const Player& player, int instanceId);

    /// Starts a quest for the player. Removes earlier runs of this quest, because the client takes the first run that
    /// it finds.
    static void Start(const Player& player, const Value& quest);
    static std::vector<QuestRun> RunningOf(const Player& player);
    /// Removes all runs of a quest, also from the client.
    static void RemoveRuns(const Player& player, const Value& questId);

    /// This and the next function return null if the tables no longer have the quest or the stage. The player can
    /// complete such a stage without doing anything.
    const Value& Quest() const;
    const Value& Stage() const;
    DictionaryRef StageRun() const;
    bool IsStageReady() const;

    /// Makes one of the choices that the current stage offers, and charges its costs.
    void Choose(int choiceId) const;
    /// Completes the current stage, and enters the next one if there is one. Gives the player the rewards, and returns
    /// them. Refuses the call if `IsStageReady` returns false.
    ListRef CompleteStage() const;

    void CountDeedForTasks(const std::string& deed) const;
    /// Sets how much of a task in the current stage is done. The task must have an "amount".
    void SetProgress(const Value& task, int amount) const;
    /// Ends the run if its time is over. If only the time of the current stage is over, ends this stage, unless its
    /// tasks are done. Returns the rewards that the player gets at the end of the run.
    ListRef EndIfTimeIsOver() const;
    /// Postpones the deadlines by this number of seconds, in which the player could not play. Does nothing for a quest
    /// that ends at midnight.
    void Postpone(int64_t seconds) const;

private:
    QuestRun(const Player& player, DictionaryRef run) : player(player), run(std::move(run)) {}

    bool IsTaskDone(const Value& task) const;
    int ProgressOf(const Value& task) const;
    Value EndedStage(const Value& stageId) const;
    Value StageAfter(const Value& stageId) const;
    Value NextStageId() const;
    void EnterStage(const Value& stageId) const;
    void EndStage(QuestResult result) const;
    /// Ends the current stage. Then enters the next stage, or ends the run if there is none.
    void EndStageAndContinue(QuestResult result) const;
    void End(QuestResult result) const;

    Player player;
    DictionaryRef run;
};

} // namespace LocalServer
