#pragma once

#include "engine/scene/component.h"
#include "game/boot/polls/completion_polls.h"
#include "game/common/records/timer_type.h"
#include "net/remote_callbacks.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Polls the server for finished constructions, research and hero timers, for new quests, and for the next phases of
/// competitions. If a poll fails, it is repeated at growing intervals.
class TimerCompletionPolls : public CompletionPolls {
public:
    /// In seconds.
    static constexpr float DEFAULT_INITIAL_BACKOFF = 0.5f;
    /// A client may wait for a random time before it polls competitions, so that not all clients poll at the moment
    /// when a phase ends. This is the longest such time, in seconds.
    static constexpr float MAX_JITTER_DELAY = 15;

    /// `owner` runs the routines that wait before a poll.
    explicit TimerCompletionPolls(Handle<Component> owner) : owner(std::move(owner)) {}

    void StartObserving() override;

private:
    using Poll = void (TimerCompletionPolls::*)(const PollAttempt&);

    void OnConstructionsUpdate();
    void OnResearchUpdate();
    void OnHeroTierUpdate();
    void OnHeroRankUpdate();
    void OnHeroHealingUpdate();
    void OnDurationQuestsUpdate();
    void OnGroupUpdate();
    void OnCompetitionsUpdate();
    template <class Records, class IdOf>
    void ListenToAll(const Records& records, IdOf idOf, TimerType timerType, Poll poll);

    void PollConstruction(const PollAttempt& attempt);
    void PollResearch(const PollAttempt& attempt);
    void PollHero(const PollAttempt& attempt);
    void BeginDurationQuestRefresh(const PollAttempt& attempt);
    void PollDurationQuestRefresh(const PollAttempt& attempt);
    void PollCompetitions(const PollAttempt& attempt);
    void PollCompetitionsWithJitter(const PollAttempt& attempt);

    /// Returns a callback to run after a successful poll. It calls `isComplete`, and repeats the poll later if the
    /// result is false. `subject` names the poll in the log.
    Completion<> PollAgainUnless(std::function<bool()> isComplete, Poll poll, const PollAttempt& attempt,
                                 std::string subject);
    /// Returns a callback that repeats the poll later. It runs when the call has failed, after any further attempts
    /// that its option `retry` allows.
    RemoteFailureCallback<> PollLaterOnFailure(Poll poll, const PollAttempt& attempt, std::string_view errorFormat);
    Routine DelayedPollCallback(Poll poll, PollAttempt attempt, float delay = 0);
    Ref<RunningRoutine> StartRoutineIfOwnerIsActive(Routine routine);

    Handle<Component> owner;
    /// The quest types for which the client is polling new quests.
    HashSet<int64_t> questTypesBeingPolled;
    Ref<RunningRoutine> laterCompetitionsPoll;
};

} // namespace Pellory
