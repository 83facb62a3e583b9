#pragma once

#include "engine/scene/component.h"
#include "game/boot/polls/completion_polls.h"
#include "game/common/records/timer_type.h"
#include "net/remote_callbacks.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Polls for finished constructions, research, hero timers, quest refreshes and competition phases, again and
/// again with a doubling back-off until the stores show the change.
class TimerCompletionPolls : public CompletionPolls {
public:
    /// Seconds.
    static constexpr float DEFAULT_INITIAL_BACKOFF = 0.5f;
    /// A competition ends for all players at once, so their polls are spread over these seconds.
    static constexpr float MAX_JITTER_DELAY = 15;

    /// The retries are routines of `host`.
    explicit TimerCompletionPolls(Handle<Component> host) : host(std::move(host)) {}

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

    /// `subject` begins the warning about an answer that shows no change.
    Completion<> RetryUnless(std::function<bool()> isComplete, Poll poll, const PollAttempt& attempt,
                             std::string subject);
    RemoteFailureCallback<> RetryOnFailure(Poll poll, const PollAttempt& attempt, std::string_view errorFormat);
    Routine DelayedPollCallback(Poll poll, PollAttempt attempt, float delay = 0);
    Ref<RunningRoutine> StartRoutineIfStillAlive(Routine routine);

    Handle<Component> host;
    /// The pools that are asked for until the server has refreshed them.
    HashSet<int64_t> questRefreshes;
    Ref<RunningRoutine> competitionsRetry;
};

} // namespace Pellory
