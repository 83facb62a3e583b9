/*
 * Decides when the server is polled, while the `Perform...` functions make the requests. Enabling
 * the component runs a first round of polls, starts the periodic routines and then observes the
 * stores, whose changes lead to further polls. While the WebSocket is disconnected, a group of
 * fallback routines polls regularly. When it connects, one round of polls catches up and the
 * fallback routines stop. Disabling the component clears the observations and stops the routines,
 * so that enabling it can build everything up again.
 */
#include "game/boot/polls/poll_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "game/boot/polls/realm_completion_polls.h"
#include "game/boot/polls/single_polled_action.h"
#include "game/boot/polls/timer_completion_polls.h"
#include "game/chat/model/notice_store.h"
#include "game/core/api/poll_period.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/groups/model/group_store.h"
#include "game/realm/model/calls/nonessential_api.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

std::vector<Ref<SinglePolledAction>> CreatePolls(std::initializer_list<SinglePolledAction::Action> actions,
                                                 bool areRepeatedUntilAnswered = false) {
    std::vector<Ref<SinglePolledAction>> polls;
    for (const SinglePolledAction::Action& action : actions)
        polls.push_back(New<SinglePolledAction>(action, areRepeatedUntilAnswered));
    return polls;
}

// A handle stays non-null after its routine has ended, so a null check alone would take a finished
// routine for a running one.
bool IsRunning(const Ref<RunningRoutine>& routine) {
    return routine && !routine->IsDone();
}

NoticeStore::Notices& NoticesOfDefaultCategory() {
    return NoticeStore::Instance().notices.at(NoticeCategory::DEFAULT);
}

// If `wsPingEnabled` is set, `OnEnable` starts the pings whatever the state of the connection, and
// losing the connection doesn't stop them. Otherwise `OnSubscriptionUpdate` starts and stops them
// with the connection.
bool PingsOnlyWhileConnected() {
    return !ConfigStore::Config().wsPingEnabled;
}

Routine PingRepeatedly() {
    // For example, with a difference of 8 seconds and a period of 60, the first ping is sent after
    // 4 seconds. With a difference of 600, it is sent after 60 seconds and not after 300.
    const double halfClockDifference = TimeSyncStore::ClientServerTimeDifference().TotalSeconds() / 2;
    // The device's clock can be far ahead of the server's. So the first ping waits at most for one ping period.
    co_await Seconds(std::min<double>(halfClockDifference, PollPeriod(&GameConfig::pingPeriod)));
    while (true) {
        NonessentialAPI::Ping(TimeSyncStore::Instance().CurrentServerTimestamp(),
                              TimeSyncStore::CurrentClientTimestamp(), /*success=*/{}, /*failure=*/{});
        co_await Seconds(PollPeriod(&GameConfig::pingPeriod));
    }
}

// Requests the shop again and again while the server is still preparing promotions.
Routine RefreshWhilePromotionsQueued() {
    // The first refresh comes after one second. `Refresh` isn't awaited, so the loop condition may
    // still see the old state. `OnPromotionsQueuedUpdate` stops this routine when the store
    // reports that nothing is queued any more.
    PollAttempt attempt{.backOff = 1};
    while (StoreService::PromotionsQueued()) {
        co_await Seconds(attempt.backOff);
        StoreService::Refresh();
        attempt = attempt.Next();
    }
}

Routine PollIapSubscriptionsEvery(double seconds) {
    while (true) {
        co_await RealSeconds(seconds);
        PollController::PerformIapSubscriptionsPoll();
    }
}

} // namespace

// The message polls are the ones created to be repeated until they are answered. The world poll is
// bound to this instance, because it works with the segment sets of the controller.
PollController::PollController()
    : timerPolls(New<TimerCompletionPolls>(this)), realmPolls(New<RealmCompletionPolls>()),
      messagePolls(CreatePolls({&PerformChatPoll, &PerformPrivateChatInboxPoll, &PerformMailPoll,
                                &PerformTimerHelpsPoll, &PerformGroupStatusPoll},
                               /*areRepeatedUntilAnswered=*/true)),
      resumePolls(CreatePolls({&PerformClanRealmStatePoll,
                               &PerformShardRealmStatePoll,
                               {this, &PollController::DoWorldPoll},
                               &PerformIapSubscriptionsPoll})),
      relationshipPolls(CreatePolls({&PerformFollowedPoll, &PerformFollowersPoll})) {}

PollController::~PollController() = default;

void PollController::OnStart() {
    // Must be set before the call of `OnEnable` below, which would otherwise return without doing
    // anything.
    started = true;
    BaseApplication::Instance().OnApplicationPaused.Add({this, &PollController::OnPaused});
    BaseApplication::Instance().OnApplicationResumed.Add({this, &PollController::PerformResumePolls});
    OnEnable();
}

void PollController::OnEnable() {
    // `OnStart` calls this function again.
    if (!started)
        return;
    PerformFirstPolls();
    StartRoutine(PollRepeatedly(&PerformCompetitionsPoll, &GameConfig::competitionsPollPeriod));
    StartRoutine(PollRepeatedly(&PerformCrossPromoPoll, &GameConfig::crossPromoPollPeriod));

    const bool isSubscribed = ConnectivityStore::Instance().SubscriptionConnected();
    if (isSubscribed || !PingsOnlyWhileConnected())
        StartPinging();
    if (!isSubscribed)
        StartFallbackPolling();
    ObserveStores();
}

void PollController::OnDisable() {
    observations.Clear();
    timerPolls->StopObserving();
    realmPolls->StopObserving();
    // `StopAllRoutines` alone would leave the old handles in the list. `StartFallbackPolling`
    // would then take the fallback for running after the next `OnEnable` and start nothing.
    StopFallbackPolling();
    StopAllRoutines();
}

void PollController::OnUpdate() {
    realmPolls->marchBatchPoll->Poll();
    realmPolls->activityBatchPoll->Poll();
}

void PollController::PerformFirstPolls() {
    PerformNoticePoll();
    PerformChatPoll();
    PerformPrivateChatInboxPoll();
    PerformMailPoll();
    PerformTimerHelpsPoll();
    // The first of these polls the record of the player's home, such as its shield. The second polls the relevant map
    // segments.
    PerformUserCityPoll();
    PerformWorldPoll(/*alwaysIncludeUserCity=*/true);
    PerformIapSubscriptionsPoll();
    PerformGroupStatusPoll();
}

void PollController::PerformResumePolls() {
    // `OnDisable` doesn't unsubscribe from the application's events, so this function can be
    // called while the component is disabled.
    if (!IsActiveAndEnabled())
        return;
    PollMessages();
    Execute(resumePolls);
}

void PollController::PollMessages() {
    if (IsActiveAndEnabled())
        Execute(messagePolls);
}

void PollController::Execute(const std::vector<Ref<SinglePolledAction>>& polls) {
    for (const Ref<SinglePolledAction>& poll : polls)
        poll->Execute(*this);
}

void PollController::ObserveStores() {
    // Also runs the handler once right away, so that the state that the store already holds takes
    // effect, and not only later changes. `OnDisable` drops all the registrations together by
    // clearing `observations`.
    const auto observeAndRun = [this](IObservable<>& source, void (PollController::*handler)()) {
        observations.Observe(source, {this, handler});
        (this->*handler)();
    };
    ConnectivityStore& connectivity = ConnectivityStore::Instance();
    // This `subscription` is the WebSocket connection. `OnEnable` has already reacted to its present state.
    observations.Observe(connectivity.subscription, {this, &PollController::OnSubscriptionUpdate});
    // Runs `OnSubscriptionUpdate` after each failed attempt to connect, because that function starts the fallback
    // polls. If the connection was lost while the game was in the background, they haven't been started yet.
    const auto onFailedAttempt = [this, &connectivity] {
        // Without this check, `OnSubscriptionUpdate` could take its connected branch and run the
        // resume polls. Repeated failures don't add routines, because `StartFallbackPolling`
        // returns early while its list is filled.
        if (!connectivity.SubscriptionConnected())
            OnSubscriptionUpdate();
    };
    observations.Observe(connectivity.failedConnectionAttempts, {this, onFailedAttempt});
    observeAndRun(ConfigStore::Instance().gameConfig, &PollController::OnGameConfigUpdate);
    timerPolls->StartObserving();
    realmPolls->StartObserving();
    observeAndRun(StoreStore::Instance().promotionsQueued, &PollController::OnPromotionsQueuedUpdate);
    observeAndRun(StoreStore::Instance().userSubscriptions, &PollController::UpdateIapSubscriptionRoutine);
    observeAndRun(GroupStore::Instance().activeGroupId, &PollController::OnActiveGroupIdUpdate);
    observations.ObserveDiff(NoticesOfDefaultCategory(), {this, &PollController::OnDefaultNoticeUpdate});
}

// Changes may be missed during a pause, so no segment counts as up to date afterwards. The next
// poll of a range then requests its segments again instead of skipping them.
void PollController::OnPaused() {
    polledSegmentIds.Clear();
    pendingSegmentIds.Clear();
}

void PollController::OnSubscriptionUpdate() {
    if (ConnectivityStore::Instance().SubscriptionConnected()) {
        // Polls once more, because changes from before the new connection were not pushed.
        PerformResumePolls();
        StopFallbackPolling();
        if (PingsOnlyWhileConnected())
            StartPinging();
        return;
    }

    // A missing application is handled like one that is quitting: neither the fallback polls nor
    // the pings are touched.
    const BaseApplication* application = BaseApplication::TryInstance();
    if (!application || application->Pausing() || application->Quitting())
        return;
    StartFallbackPolling();
    if (PingsOnlyWhileConnected())
        StopPinging();
}

void PollController::OnGameConfigUpdate() {
    const auto configure = [&config = ConfigStore::Config()](auto& batchPoll) {
        batchPoll.SetBatchPollPeriod(config.realmObjectBatchPollPeriod);
        batchPoll.SetMaxObjectsPerBatch(config.realmObjectBatchPollMaxSize);
    };
    configure(*realmPolls->marchBatchPoll);
    configure(*realmPolls->activityBatchPoll);
}

// `ObserveStores` also runs this once, so these polls are sent each time the component is enabled,
// even if the group is still the same.
void PollController::OnActiveGroupIdUpdate() {
    PerformGroupStatusPoll();
    PerformClanRealmStatePoll();
    PerformChatPoll();
    PerformClanChestRewardStatsPoll();
    PerformActionRecordPoll();
}

// Collects the types first, so that several notices that arrive together cause one poll. For
// example, three `GROUP_ALERT` notices in one change lead to a single poll of the group status.
void PollController::OnDefaultNoticeUpdate(const Dictionary<int, Ref<Notice>>& previousByChangedId) {
    HashSet<NoticeType> arrivedTypes;
    // Only counts notices that are new or were replaced. For a new one, `previous` is null.
    for (const auto& [id, previous] : previousByChangedId) {
        // This is null if the notice was removed, and such an entry is skipped. The comparison
        // below is by identity, so an entry that still holds the same object isn't counted as an
        // arrival.
        const Ref<Notice> notice = NoticesOfDefaultCategory().Get(id);
        if (notice && notice.Get() != previous.Get())
            arrivedTypes.Add(notice->type);
    }
    if (arrivedTypes.Contains(NoticeType::GROUP_ALERT))
        PerformGroupStatusPoll();
    if (arrivedTypes.Contains(NoticeType::RELATIONSHIP_ADDED) ||
        arrivedTypes.Contains(NoticeType::RELATIONSHIP_REMOVED))
        Execute(relationshipPolls);
}

// A routine that is already running is left alone, because a restart would set its back-off to one
// second again.
void PollController::OnPromotionsQueuedUpdate() {
    if (!StoreService::PromotionsQueued())
        StopRoutine(promotionsQueuedPollRoutine);
    else if (!IsRunning(promotionsQueuedPollRoutine))
        promotionsQueuedPollRoutine = StartRoutine(RefreshWhilePromotionsQueued());
}

void PollController::UpdateIapSubscriptionRoutine() {
    // Without this, each change of the subscriptions would add another endless routine. If the
    // store has no next expiry, none is started until the subscriptions change again.
    StopRoutine(iapSubscriptionRoutine);
    // Waits until the next subscription expires, but at least for the configured period. Then polls repeatedly with the
    // same wait. A change of the subscriptions runs this function again.
    if (const std::optional<int64_t> expiry = StoreStore::Instance().NextSubscriptionExpiry()) {
        const double secondsLeft = *expiry - TimeSyncStore::Instance().CurrentServerTimestamp();
        const double leastWait = PollPeriod(&GameConfig::defaultUserSubscriptionPollPeriod);
        // With a configured period of 3600 seconds, an expiry in 7200 seconds gives a wait of
        // 7200, and one in 100 seconds gives 3600. An expiry in the past makes `secondsLeft`
        // negative, so the configured period applies then too.
        const double wait = std::max(secondsLeft, leastWait);
        iapSubscriptionRoutine = StartRoutine(PollIapSubscriptionsEvery(wait));
    }
}

void PollController::StartFallbackPolling() {
    // The list is filled only while the fallback is on, so it also serves as the flag for that.
    // The routines poll before their first wait, except the two for the realm state of the clan
    // and the shard, which wait for one period first.
    if (!fallbackPollingRoutines.empty())
        return;
    // In these names, a "shard" is a world, and a "clan" is a crew. The lambdas are for functions with a default
    // argument.
    fallbackPollingRoutines = {
        StartRoutine(PollRepeatedly(&PerformNoticePoll, &GameConfig::noticesPollPeriod)),
        StartRoutine(PollRepeatedly([] { PerformChatPoll(); }, &GameConfig::chatPollPeriod)),
        StartRoutine(PollRepeatedly([] { PerformPrivateChatInboxPoll(); }, &GameConfig::chatPollPeriod)),
        StartRoutine(PollRepeatedly([] { PerformMailPoll(); }, &GameConfig::mailPollPeriod)),
        StartRoutine(PollRepeatedly([] { PerformTimerHelpsPoll(); }, &GameConfig::timerHelpsPollPeriod)),
        StartRoutine(PollRepeatedly(&PerformUserCityPoll, &GameConfig::userCityPollPeriod)),
        StartRoutine(PollWorldRepeatedly()),
        StartRoutine(WaitAndPollRepeatedly([] { PerformClanRealmStatePoll(); }, &GameConfig::clanRealmStatePollPeriod)),
        StartRoutine(
            WaitAndPollRepeatedly([] { PerformShardRealmStatePoll(); }, &GameConfig::shardRealmStatePollPeriod)),
        StartRoutine(PollRepeatedly(&PerformStoryQuestsPoll, &GameConfig::storyQuestsPollPeriod)),
        StartRoutine(PollRepeatedly(&PerformActionRecordPoll, &GameConfig::actionRecordPollPeriod)),
    };
}

void PollController::StopFallbackPolling() {
    for (const Ref<RunningRoutine>& routine : std::exchange(fallbackPollingRoutines, {}))
        StopRoutine(routine);
}

void PollController::StartPinging() {
    // Both `OnEnable` and `OnSubscriptionUpdate` can ask for pings. A second routine would double
    // them, and `StopPinging` could only stop the one whose handle was stored last.
    if (!IsRunning(pingRoutine))
        pingRoutine = StartRoutine(PingRepeatedly());
}

Routine PollController::PollRepeatedly(void (*poll)(), Period period) {
    poll();
    co_await WaitAndPollRepeatedly(poll, period);
}

Routine PollController::WaitAndPollRepeatedly(void (*poll)(), Period period) {
    while (true) {
        co_await Seconds(PollPeriod(period));
        poll();
    }
}

Routine PollController::PollWorldRepeatedly() {
    while (true) {
        const bool hasPolled = PerformWorldPoll(/*alwaysIncludeUserCity=*/false);
        // Since polled segments aren't bypassed here, a false result can only mean that the camera
        // is too fast, and the next attempt follows after one second. An empty set of segments
        // counts as polled and waits for the whole period.
        co_await Seconds(hasPolled ? PollPeriod(&GameConfig::worldPollPeriod) : 1);
    }
}

const Registration pollController([](TypeRegistry& types) { types.Add<PollController>(); });

} // namespace Pellory
