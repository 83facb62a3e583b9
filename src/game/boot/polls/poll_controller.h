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

/// Polls the server for changes that the client may have missed: at the start, after a pause, when a countdown ends,
/// and regularly while the WebSocket is disconnected. The stores receive the answers through their hooks. This
/// component belongs in a scene that is loaded after the login.
class PollController : public SingletonBehaviour<PollController> {
public:
    PollController();
    ~PollController() override;

    // Each `Perform...` function polls one kind of data. `onFinishCallback` runs whether the poll succeeds or fails.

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

    /// Polls the chat channels, private messages, mails, requests for help, and the player's crew, in case the client
    /// has missed pushes. Each poll is repeated until the server answers it or refuses it for good.
    void PollMessages();
    /// Polls the map segments in the range, unless the camera is moving fast. If `bypassPolledSegments` is set and the
    /// WebSocket is connected, skips segments that are up to date or are being polled now. Returns false if nothing is
    /// polled.
    bool PerformWorldPoll(const RealmRange& range, bool bypassPolledSegments);
    void ExpirePolledSegments(const HashSet<int>& expiredSegmentIds);
    /// Polls the relevant map segments again. Call this after the client has received a game state, because it contains
    /// only a part of the city.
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
    void OnDefaultNoticeUpdate(const Dictionary<int, Ref<Notice>>& previousByChangedId);
    void OnPromotionsQueuedUpdate();
    void UpdateIapSubscriptionRoutine();

    void StartFallbackPolling();
    void StopFallbackPolling();
    void StartPinging();
    void StopPinging() { StopRoutine(pingRoutine); }

    /// Polls at once, and then regularly. `WaitAndPollRepeatedly` does the same, but waits before its first poll. Both
    /// read the period from the configuration before each wait.
    static Routine PollRepeatedly(void (*poll)(), Period period);
    static Routine WaitAndPollRepeatedly(void (*poll)(), Period period);
    Routine PollWorldRepeatedly();
    Routine PollWorldWhenCameraIsSlow();

    bool PerformWorldPoll(bool alwaysIncludeUserCity, PollEnd onFinishCallback = {});
    void DoWorldPoll(PollEnd callback) { PerformWorldPoll(/*alwaysIncludeUserCity=*/true, std::move(callback)); }
    bool InternalPollWorld(HashSet<int> segmentIds, bool bypassPolledSegments, PollEnd onFinishCallback);

    const Ref<TimerCompletionPolls> timerPolls;
    const Ref<RealmCompletionPolls> realmPolls;
    const std::vector<Ref<SinglePolledAction>> messagePolls;
    /// These polls run together with `messagePolls` after a pause, and when the WebSocket connects.
    const std::vector<Ref<SinglePolledAction>> resumePolls;
    const std::vector<Ref<SinglePolledAction>> relationshipPolls;
    ObservationSet observations;
    std::vector<Ref<RunningRoutine>> fallbackPollingRoutines;
    Ref<RunningRoutine> pingRoutine;
    Ref<RunningRoutine> iapSubscriptionRoutine;
    Ref<RunningRoutine> promotionsQueuedPollRoutine;
    /// The map segments that are up to date: they have been polled since the last pause and the last game state, and
    /// the client hasn't unsubscribed from them since.
    HashSet<int> polledSegmentIds;
    HashSet<int> pendingSegmentIds;
    bool started = false;
};

} // namespace Pellory
