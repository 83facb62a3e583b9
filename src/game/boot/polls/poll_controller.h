#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/boot/polls/poll_callbacks.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

class RealmCompletionPolls;
class SinglePolledAction;
class TimerCompletionPolls;
struct GameConfig;
struct Notice;
struct RealmRange;

/// Asks the server for what the client may have missed: at its start, after a pause, when a countdown ends, and
/// periodically while the subscription connection is down. The answers reach the stores through their hooks.
/// It belongs in a scene that is loaded after the login.
class PollController : public SingletonBehaviour<PollController> {
public:
    PollController();
    ~PollController() override;

    // Each is one call. A failure is logged, and `onFinishCallback` runs either way.

    static void PerformNoticePoll();
    static void PerformChatPoll(PollEnd onFinishCallback = {});
    static void PerformPrivateChatInboxPoll(PollEnd onFinishCallback = {});
    static void PerformMailPoll(PollEnd onFinishCallback = {});
    static void PerformTimerHelpsPoll(PollEnd onFinishCallback = {});
    static void PerformUserCityPoll();
    static void PerformIapSubscriptionsPoll(PollEnd onFinishCallback = {});
    static void PerformGroupStatusPoll(PollEnd onFinishCallback = {});
    static void PerformClanRealmStatePoll(PollEnd onFinishCallback = {});
    static void PerformShardRealmStatePoll(PollEnd onFinishCallback = {});
    static void PerformStoryQuestsPoll();
    static void PerformActionRecordPoll();
    static void PerformCompetitionsPoll();
    static void PerformCrossPromoPoll();
    static void PerformClanChestRewardStatsPoll();
    static void PerformFollowedPoll(PollEnd onFinishCallback);
    static void PerformFollowersPoll(PollEnd onFinishCallback);

    /// What others have said, and who is in the crew, until it comes or is refused for good. Pushes may leave some out.
    void PollMessages();
    /// Polls the segments of the range. With `bypassPolledSegments` it leaves out those polled since the last pause,
    /// as long as the subscription keeps them current. False when that leaves none, or the camera is still gliding.
    bool PerformWorldPoll(const RealmRange& range, bool bypassPolledSegments);
    void ExpirePolledSegments(const HashSet<int>& expiredSegmentIds);
    /// After a game state, which replaces all that is known of the city with the player's own part of it.
    void PollWorldAfresh();

    void PreSingletonInstanceClear() override { SetEnabled(false); }

protected:
    void OnCreate() override { SetInstance(this); }
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    using Period = int GameConfig::*;

    void PerformFirstPolls();
    void PerformResumePolls();
    void Execute(const std::vector<Ref<SinglePolledAction>>& polls);
    void ObserveStores();
    void OnPaused();
    void OnSubscriptionUpdate();
    void OnGameConfigUpdate();
    void OnActiveGroupIdUpdate();
    void OnDefaultNoticeUpdate(const Dictionary<int, Ref<Notice>>& diff);
    void OnPromotionsQueuedUpdate();
    void UpdateIapSubscriptionRoutine();

    void StartFallbackPolling();
    void StopFallbackPolling();
    void StartPinging();
    void StopPinging() { StopRoutine(pingRoutine); }

    /// These two read their period anew before every wait.
    static Routine PollAndWait(void (*poll)(), Period period);
    static Routine WaitAndPoll(void (*poll)(), Period period);
    Routine PollWorldRepeatedly();
    Routine PollWorldOnceSettled();

    bool PerformWorldPoll(bool alwaysIncludeUserCity, PollEnd onFinishCallback = {});
    void DoWorldPoll(PollEnd callback) { PerformWorldPoll(true, std::move(callback)); }
    bool InternalPollWorld(HashSet<int> segmentIds, bool bypassPolledSegments, PollEnd onFinishCallback);

    const Ref<TimerCompletionPolls> timerPolls;
    const Ref<RealmCompletionPolls> realmPolls;
    const std::vector<Ref<SinglePolledAction>> messagePolls;
    /// Besides those.
    const std::vector<Ref<SinglePolledAction>> resumePolls;
    const std::vector<Ref<SinglePolledAction>> relationshipPolls;
    ObservationSet observations;
    std::vector<Ref<RunningRoutine>> fallbackPollingRoutines;
    Ref<RunningRoutine> pingRoutine;
    Ref<RunningRoutine> iapSubscriptionRoutine;
    Ref<RunningRoutine> promotionsQueuedPollRoutine;
    /// Since the last pause or game state.
    HashSet<int> polledSegmentIds;
    HashSet<int> pendingSegmentIds;
    bool started = false;
};

} // namespace Pellory
