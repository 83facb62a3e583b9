#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class QuestResult { Started = 0, ReadyForCompletion = 1, Completed = 2, FailedTimeout = 3 };

/// The rows of that kind in the player's "story_quests".
ValueDictionary QuestRows(const Player& player, std::string_view kind);

/// Counts a call, by its path, or one of the table "action_records" towards the tasks that ask for it.
void CountForQuests(const Player& player, const std::string& deed);

/// One player's way through a story quest, one stage after another.
class QuestRun {
public:
    /// Refuses the call unless this is a run of the player's that is still under way.
    QuestRun(const Player& player, int instanceId);

    /// Forgets the quest's last run: the client takes the first run of a quest that it finds.
    static void Start(const Player& player, const Value& quest);
    static std::vector<QuestRun> AllOf(const Player& player);
    /// Forgets the quest's last run, and has the client do so.
    static void Forget(const Player& player, const Value& questId);

    /// The first two are null for what the tables have lost. Such a stage can just be completed.
    const Value& Quest() const;
    const Value& Stage() const;
    ValueDictionary StageRun() const;
    bool IsStageReady() const;

    /// For one of the current stage's choices.
    void Choose(int choiceId) const;
    /// Returns the rewards, which the player has been given.
    ValueList CompleteStage() const;

    void CountDeed(const std::string& deed) const;
    /// Of a task of the current stage that counts something.
    void SetProgress(const Value& task, int amount) const;
    /// Ends what has run out of time. Returns the rewards that the player had yet to collect, and has been given.
    ValueList KeepTime() const;
    /// So that nobody runs out of time while they are away, but for what ends with the day.
    void PutOff(int64_t seconds) const;

private:
    QuestRun(const Player& player, ValueDictionary run) : player(player), run(std::move(run)) {}

    bool IsDone(const Value& task) const;
    int ProgressOf(const Value& task) const;
    void SetDeadline(const ValueDictionary& record, const Value& duration) const;
    Value EndedStage(const Value& stageId) const;
    Value StageAfter(const Value& stageId) const;
    Value NextStageId() const;
    void EnterStage(const Value& stageId) const;
    void EndStage(QuestResult result) const;
    /// Ends the stage, and then the quest or enters the next one.
    void GoOn(QuestResult result) const;
    void End(QuestResult result) const;

    Player player;
    ValueDictionary run;
};

} // namespace LocalServer
