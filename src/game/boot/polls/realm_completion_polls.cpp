#include "game/boot/polls/realm_completion_polls.h"

#include "app/base_application.h"
#include "game/boot/polls/poll_callbacks.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/calls/nonessential_api.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/marches/activity_timers.h"
#include "game/realm/model/marches/march_timers.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_store.h"
#include "game/reports/model/encounter_api.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "net/remote_client.h"

namespace Pellory {
namespace {

// The next three values are in seconds.
constexpr float initialBackOff = 1;
constexpr float defaultReportPollDelay = 2;
constexpr float maxSitePollDelay = 5;

bool IsSubscribing() {
    return BaseApplication::Instance().GetRemoteClient().IsSubscribing();
}

/// Returns how many seconds to wait before polling. If a push arrives during this time, the poll is not needed.
float GetWorldCompletionPollDelay(const RealmObject& object) {
    if (!IsSubscribing())
        return 0;
    const GameConfig& config = ConfigStore::Config();
    return object.OwnedByMe() ? config.userWorldCompletionPollDelay : config.shardWorldCompletionPollDelay;
}

float GetReportPollDelay(const RealmObject& object) {
    const GameConfig& config = ConfigStore::Config();
    const float delay = object.OwnedByMe() ? config.userWorldDataPollDelay : config.shardWorldDataPollDelay;
    return delay > 0 ? delay : defaultReportPollDelay;
}

Ref<EncounterReport> FindReportOf(const Activity& combat) {
    return RealmActivityReportStore::Instance().encounterReportsByInstanceId.Get(combat.objectId);
}

/// Only fights have an `EncounterReport`.
bool IsReportMissing(const Activity& activity) {
    return activity.GetActivityType() == ActivityType::COMBAT && !FindReportOf(activity);
}

bool HasCountdown(const Activity& activity) {
    return (activity.scheduledTime || activity.endTime) &&
           ActivityTimerTrackerManager::activityTypeToTimerType.Contains(activity.GetActivityType());
}

bool IsOnScreen(const Activity& activity) {
    const Handle<IRealmScene> scene = IRealmScene::current;
    return scene && (scene->IsRealmSceneRunning() || scene->ActiveInterior()) && scene->ShowsActivity(activity.Key());
}

// `IsOutdated` returns true if the store has a later state of the object, or no longer has it.

bool IsOutdated(const March& march) {
    return RealmCompletionPolls::IsMarchPolled(march);
}

bool IsOutdated(const Activity& activity) {
    return RealmCompletionPolls::IsActivityPolled(activity);
}

Ref<March> MarchStationedIn(const Activity& activity) {
    const auto* stationedMarches = RealmStore::Instance().marchesByWorldModelType.Find(WorldModelType::ACTIVITY);
    return stationedMarches ? stationedMarches->Get(activity.Key()) : nullptr;
}

void PollSiteOf(const Activity& activity, const Ref<Site>& site) {
    if (activity.TypeOfSite() == SiteType::WORLD_PVE)
        NonessentialAPI::GetWorldPveInstance(activity.siteObjectId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    else if (activity.TypeOfSite() == SiteType::RESOURCE_NODE)
        NonessentialAPI::GetResourceNodeInstance(activity.siteObjectId, /*success=*/{}, /*failure=*/{},
                                                 /*retry=*/true);
    else if (site)
        WorldAPI::GetWorldStateByCoordinates(site->x, site->y, /*includeFutureObjects=*/false,
                                             /*success=*/{}, /*failure=*/{}, /*retry=*/true);
}

} // namespace

RealmCompletionPolls::RealmCompletionPolls()
    : marchBatchPoll(New<MarchBatchPoll>()), activityBatchPoll(New<ActivityBatchPoll>()) {}

bool RealmCompletionPolls::IsMarchPolled(const March& expected) {
    const Ref<March> current = RealmStore::Instance().marches.Get(expected.Key());
    if (!current || current->Returning() != expected.Returning())
        return true;
    return !expected.Returning() && current->IsStationing() != expected.IsStationing();
}

bool RealmCompletionPolls::IsActivityPolled(const Activity& expected) {
    const Ref<Activity> current = RealmStore::Instance().activities.Get(expected.Key());
    return !current || current->activityProgress != expected.activityProgress;
}

bool RealmCompletionPolls::IsSitePolled(const Ref<Site>& expected) {
    const Ref<Site> current = expected ? RealmStore::Instance().sites.Get(expected->Key()) : nullptr;
    return !current || current->rowVersion != expected->rowVersion;
}

void RealmCompletionPolls::StartObserving() {
    RealmStore& store = RealmStore::Instance();
    observations.ObserveDiff(store.marches, {this, &RealmCompletionPolls::OnMarchesUpdate});
    observations.ObserveDiff(store.activities, {this, &RealmCompletionPolls::OnActivitiesUpdate});
    OnMarchesUpdate(store.marches);
    OnActivitiesUpdate(store.activities);
}

void RealmCompletionPolls::OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& diff) {
    for (const auto& [key, previous] : diff) {
        const Ref<March> march = RealmStore::Instance().marches.Get(key);
        if (march && MarchTimerTrackerManager::marchTypeToTimerType.Contains(march->GetMarchType()))
            ListenToMarch(march);
    }
}

void RealmCompletionPolls::OnActivitiesUpdate(const Dictionary<RealmKey, Ref<Activity>>& diff) {
    for (const auto& [key, previous] : diff) {
        const Ref<Activity> activity = RealmStore::Instance().activities.Get(key);
        if (activity && HasCountdown(*activity))
            ListenToActivity(activity);
    }
}

void RealmCompletionPolls::ListenToMarch(const Ref<March>& march) {
    const Ref<AbstractTimerTracker> tracker = TimerTrackingController::Instance().GetTracker(
        MarchTimerTrackerManager::ConvertMarchTypeToTimerType(march->GetMarchType()), march->objectId);
    const auto poll = [this, delay = GetWorldCompletionPollDelay(*march)](const PollAttempt& attempt) {
        PollMarch(attempt.expected.As<March>(), delay);
    };
    // After the player's own march, also polls what it has changed for the player.
    PollCallback pollWhenTrackerIsRemoved;
    if (march->ownerUserId == UserStore::Instance().UserId())
        pollWhenTrackerIsRemoved = {this, &RealmCompletionPolls::PollAfterMarch};

    const Ref<TimerPollListener> listener = ListenerOf(tracker);
    if (!listener)
        return Listen(tracker, {this, poll}, {march->objectId, march, initialBackOff}, pollWhenTrackerIsRemoved);
    if (IsOutdated(*listener->Expected().As<March>()))
        listener->Update({this, poll}, march, pollWhenTrackerIsRemoved);
}

// Polls the activity when its countdown ends. If it is a fight, also polls its report.
void RealmCompletionPolls::ListenToActivity(const Ref<Activity>& activity) {
    const TimerType timerType =
        ActivityTimerTrackerManager::ConvertActivityTypeToTimerType(activity->GetActivityType());
    const Ref<AbstractTimerTracker> tracker =
        TimerTrackingController::Instance().GetTracker(timerType, activity->objectId);
    const auto poll = [this, delay = GetWorldCompletionPollDelay(*activity)](const PollAttempt& attempt) {
        const Ref<Activity> expected = attempt.expected.As<Activity>();
        ScheduleReportPoll(attempt, GetReportPollDelay(*expected));
        PollActivity(expected, delay);
    };
    const auto pollWhenTrackerIsRemoved = [this](const PollAttempt& attempt) {
        PollAfterActivity(attempt, /*pollsReport=*/true);
    };

    const Ref<TimerPollListener> listener = ListenerOf(tracker);
    const Ref<Activity> lastKnown = listener ? listener->Expected().As<Activity>() : nullptr;
    if (!listener)
        Listen(tracker, {this, poll}, {activity->objectId, activity, initialBackOff}, {this, pollWhenTrackerIsRemoved});
    else if (IsOutdated(*lastKnown))
        listener->Update({this, poll}, activity, {this, pollWhenTrackerIsRemoved});

    // The fight may already have ended when the client receives its end time, so the report may already exist.
    const bool mayHaveEnded = !lastKnown || (!lastKnown->endTime && activity->endTime);
    if (mayHaveEnded && IsReportMissing(*activity)) {
        const float delay = GetReportPollDelay(*activity);
        ScheduleReportPoll({.id = activity->objectId, .expected = activity, .backOff = delay}, delay);
    }
}

void RealmCompletionPolls::PollMarch(const Ref<March>& march, float initialDelay) {
    if (initialDelay > 0)
        After(initialDelay, [this, march] { PollMarch(march, /*initialDelay=*/0); });
    else if (!IsOutdated(*march))
        marchBatchPoll->Add(march);
}

void RealmCompletionPolls::PollAfterMarch(const PollAttempt& attempt) {
    PollWorldUserState(attempt, Format("march ({0}, {1})", attempt.expected.As<March>()->GetMarchType(), attempt.id),
                       {this, &RealmCompletionPolls::PollAfterMarch});
}

void RealmCompletionPolls::PollActivity(const Ref<Activity>& activity, float initialDelay) {
    if (initialDelay > 0)
        After(initialDelay, [this, activity] { PollActivity(activity, /*initialDelay=*/0); });
    else if (!IsOutdated(*activity))
        activityBatchPoll->Add(activity);
}

void RealmCompletionPolls::PollAfterActivity(const PollAttempt& attempt, bool pollsReport) {
    const Ref<Activity> activity = attempt.expected.As<Activity>();
    if (activity->InvolvesMe()) {
        // The poll for the report repeats itself.
        const auto pollAgain = [this](const PollAttempt& next) { PollAfterActivity(next, /*pollsReport=*/false); };
        PollWorldUserState(attempt, Format("activity ({0}, {1})", activity->GetActivityType(), attempt.id),
                           {this, pollAgain});
    }
    if (const Ref<March> march = MarchStationedIn(*activity))
        PollMarch(march, GetWorldCompletionPollDelay(*march));
    if (pollsReport)
        PollReport(attempt);
}

// Requests what the march or the activity has changed for the player. If the call fails, runs `pollAgain` later.
void RealmCompletionPolls::PollWorldUserState(const PollAttempt& attempt, const std::string& subject,
                                              PollCallback pollAgain) {
    const auto pollLater = [this, pollAgain, next = attempt.Next()] { After(next.backOff, [=] { pollAgain(next); }); };
    // The ids of the latest notices tell the server which ones the client already has.
    NonessentialAPI::PollWorldUserState(
        attempt.expected.As<RealmObject>()->objectType, attempt.id, NoticeStoreUtils::NoticesLastIdMap(),
        /*success=*/{},
        CreatePollFailureCallback("Error polling world user state for " + subject + ": {0}", {this, pollLater}),
        /*retry=*/true);
}

void RealmCompletionPolls::ScheduleReportPoll(const PollAttempt& attempt, float delay,
                                              const Ref<Site>& siteBeforePolls) {
    After(delay, [=, this] { PollReport(attempt, siteBeforePolls); });
}

void RealmCompletionPolls::PollReport(const PollAttempt& attempt, Ref<Site> siteBeforePolls) {
    const Ref<Activity> activity = attempt.expected.As<Activity>();
    if (!IsReportMissing(*activity))
        return;
    const bool concernsPlayer = activity->OwnedByMe() || IsOnScreen(*activity);
    if (!concernsPlayer)
        return;
    if (!siteBeforePolls)
        siteBeforePolls = RealmStore::Instance().sites.Get(activity->SiteKey());

    const Completion<> checkReport{this, [=, this] { CheckReport(attempt, siteBeforePolls); }};
    EncounterAPI::GetEncounterReports(
        {attempt.id}, /*limit=*/1, OnAnswer(checkReport),
        [checkReport](const Value&, const std::string&) { checkReport(); }, /*retry=*/true);
    // With a WebSocket, the server pushes the site.
    if (!IsSubscribing())
        PollSiteOf(*activity, siteBeforePolls);
}

void RealmCompletionPolls::CheckReport(const PollAttempt& attempt, const Ref<Site>& siteBeforePolls) {
    const Ref<Activity> activity = attempt.expected.As<Activity>();
    const Ref<EncounterReport> report = FindReportOf(*activity);
    // Whether the store still has the site as it was before the first poll.
    const auto isSiteUnchanged = [siteBeforePolls] { return !IsSitePolled(siteBeforePolls); };
    if (!report) {
        const PollAttempt next = attempt.Next();
        ScheduleReportPoll(next, next.backOff, siteBeforePolls);
    } else if (isSiteUnchanged()) {
        // The report can arrive before the fight ends, so this waits for longer than the fight still takes. If it has
        // already ended, the time is negative, and the poll runs at once.
        const auto timeLeft = static_cast<float>(report->endTime - TimeSyncStore::Instance().CurrentServerTimestamp());
        After(std::min(2 * timeLeft, maxSitePollDelay), [=] {
            if (isSiteUnchanged())
                PollSiteOf(*activity, siteBeforePolls);
        });
    }
}

void RealmCompletionPolls::After(float seconds, std::function<void()> action) {
    TimerTrackingController::Instance().ScheduleCallbackFromNow({this, std::move(action)}, seconds);
}

} // namespace Pellory
