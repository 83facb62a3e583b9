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

bool IsWebSocketConnected() {
    return BaseApplication::Instance().GetRemoteClient().IsSubscribing();
}

/// Returns how many seconds to wait before polling. If a push arrives during this time, the poll is not needed.
float GetWorldCompletionPollDelay(const RealmObject& object) {
    if (!IsWebSocketConnected())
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

/// Only activities of the type `COMBAT` have an `EncounterReport`.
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

// `DiffersFromStore` returns true if the object has reached another phase since, or is no longer in the store.

bool DiffersFromStore(const March& march) {
    return RealmCompletionPolls::IsMarchPolled(march);
}

bool DiffersFromStore(const Activity& activity) {
    return RealmCompletionPolls::IsActivityPolled(activity);
}

Ref<March> MarchStationedIn(const Activity& activity) {
    const auto* stationedMarches = RealmStore::Instance().marchesByWorldModelType.Find(WorldModelType::ACTIVITY);
    return stationedMarches ? stationedMarches->Get(activity.Key()) : nullptr;
}

void PollSiteOf(const Activity& activity, const Ref<Site>& site) {
    // These calls need no callbacks, because a hook of `RealmStore` stores the site from the answer.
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

bool RealmCompletionPolls::IsMarchPolled(const March& lastKnown) {
    const Ref<March> current = RealmStore::Instance().marches.Get(lastKnown.Key());
    if (!current || current->Returning() != lastKnown.Returning())
        return true;
    return !lastKnown.Returning() && current->IsStationing() != lastKnown.IsStationing();
}

bool RealmCompletionPolls::IsActivityPolled(const Activity& lastKnown) {
    const Ref<Activity> current = RealmStore::Instance().activities.Get(lastKnown.Key());
    return !current || current->activityProgress != lastKnown.activityProgress;
}

bool RealmCompletionPolls::IsSitePolled(const Ref<Site>& lastKnown) {
    const Ref<Site> current = lastKnown ? RealmStore::Instance().sites.Get(lastKnown->Key()) : nullptr;
    return !current || current->rowVersion != lastKnown->rowVersion;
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
    const auto pollWhenCountdownEnds = [this, delay = GetWorldCompletionPollDelay(*march)](const PollAttempt& attempt) {
        PollMarch(attempt.timedRecord.As<March>(), delay);
    };
    // When the march turns round or is no longer in the store, its tracker is removed. If the march is the player's
    // own, this then polls what it has changed for the player.
    PollCallback pollWhenTrackerIsRemoved;
    if (march->ownerUserId == UserStore::Instance().UserId())
        pollWhenTrackerIsRemoved = {this, &RealmCompletionPolls::PollAfterMarch};

    const Ref<TimerPollListener> listener = ListenerOf(tracker);
    if (!listener)
        return Listen(tracker, {this, pollWhenCountdownEnds},
                      {.id = march->objectId, .timedRecord = march, .backOff = initialBackOff},
                      pollWhenTrackerIsRemoved);
    // `Expected` is the record from an earlier update.
    const Ref<March> lastKnown = listener->Expected().As<March>();
    if (DiffersFromStore(*lastKnown))
        listener->Update({this, pollWhenCountdownEnds}, march, pollWhenTrackerIsRemoved);
}

// Polls the activity when its countdown ends. When the server has completed the activity, its tracker is removed, and
// this polls the results. Only activities of the type `COMBAT` have an `EncounterReport`. For other types, the polls
// for a report do nothing.
void RealmCompletionPolls::ListenToActivity(const Ref<Activity>& activity) {
    const TimerType timerType =
        ActivityTimerTrackerManager::ConvertActivityTypeToTimerType(activity->GetActivityType());
    const Ref<AbstractTimerTracker> tracker =
        TimerTrackingController::Instance().GetTracker(timerType, activity->objectId);
    const auto pollWhenCountdownEnds = [this,
                                        delay = GetWorldCompletionPollDelay(*activity)](const PollAttempt& attempt) {
        const Ref<Activity> endedActivity = attempt.timedRecord.As<Activity>();
        ScheduleReportPoll(attempt, GetReportPollDelay(*endedActivity));
        PollActivity(endedActivity, delay);
    };
    const auto pollWhenTrackerIsRemoved = [this](const PollAttempt& attempt) {
        PollAfterActivity(attempt, /*pollsReport=*/true);
    };

    const Ref<TimerPollListener> listener = ListenerOf(tracker);
    // `Expected` is the record from an earlier update, and `activity` is the one that the store has now.
    const Ref<Activity> lastKnown = listener ? listener->Expected().As<Activity>() : nullptr;
    if (!listener)
        Listen(tracker, {this, pollWhenCountdownEnds},
               {.id = activity->objectId, .timedRecord = activity, .backOff = initialBackOff},
               {this, pollWhenTrackerIsRemoved});
    else if (DiffersFromStore(*lastKnown))
        listener->Update({this, pollWhenCountdownEnds}, activity, {this, pollWhenTrackerIsRemoved});

    // The report can exist as soon as a fight begins. So this already polls for it when the client learns of the fight
    // or of its end time.
    const bool isNew = !lastKnown;
    const bool hasNewEndTime = lastKnown && !lastKnown->endTime && activity->endTime;
    if ((isNew || hasNewEndTime) && IsReportMissing(*activity)) {
        const float delay = GetReportPollDelay(*activity);
        ScheduleReportPoll({.id = activity->objectId, .timedRecord = activity, .backOff = delay}, delay);
    }
}

void RealmCompletionPolls::PollMarch(const Ref<March>& march, float initialDelay) {
    if (initialDelay > 0)
        After(initialDelay, [this, march] { PollMarch(march, /*initialDelay=*/0); });
    else if (!DiffersFromStore(*march))
        marchBatchPoll->Add(march);
}

void RealmCompletionPolls::PollAfterMarch(const PollAttempt& attempt) {
    const std::string nameInLog =
        Format("march ({0}, {1})", attempt.timedRecord.As<March>()->GetMarchType(), attempt.id);
    PollWorldUserState(attempt, nameInLog, /*onFailure=*/{this, &RealmCompletionPolls::PollAfterMarch});
}

void RealmCompletionPolls::PollActivity(const Ref<Activity>& activity, float initialDelay) {
    if (initialDelay > 0)
        After(initialDelay, [this, activity] { PollActivity(activity, /*initialDelay=*/0); });
    else if (!DiffersFromStore(*activity))
        activityBatchPoll->Add(activity);
}

void RealmCompletionPolls::PollAfterActivity(const PollAttempt& attempt, bool pollsReport) {
    const Ref<Activity> activity = attempt.timedRecord.As<Activity>();
    if (activity->InvolvesMe()) {
        // The poll for the report repeats itself.
        const auto pollAgain = [this](const PollAttempt& next) { PollAfterActivity(next, /*pollsReport=*/false); };
        const std::string nameInLog = Format("activity ({0}, {1})", activity->GetActivityType(), attempt.id);
        PollWorldUserState(attempt, nameInLog, /*onFailure=*/{this, pollAgain});
    }
    if (const Ref<March> march = MarchStationedIn(*activity))
        PollMarch(march, GetWorldCompletionPollDelay(*march));
    if (pollsReport)
        PollReport(attempt);
}

// Requests what the march or the activity has changed for the player. If the call fails in spite of its option `retry`,
// runs `onFailure` with the next attempt, after that attempt's back-off.
void RealmCompletionPolls::PollWorldUserState(const PollAttempt& attempt, const std::string& nameInLog,
                                              PollCallback onFailure) {
    const auto pollLater = [this, onFailure, next = attempt.Next()] { After(next.backOff, [=] { onFailure(next); }); };
    // The ids of the latest notices tell the server which ones the client already has.
    NonessentialAPI::PollWorldUserState(
        attempt.timedRecord.As<RealmObject>()->objectType, attempt.id, NoticeStoreUtils::NoticesLastIdMap(),
        /*success=*/{},
        CreatePollFailureCallback("Error polling world user state for " + nameInLog + ": {0}", {this, pollLater}),
        /*retry=*/true);
}

void RealmCompletionPolls::ScheduleReportPoll(const PollAttempt& attempt, float delay,
                                              const Ref<Site>& siteBeforePolls) {
    After(delay, [=, this] { PollReport(attempt, siteBeforePolls); });
}

void RealmCompletionPolls::PollReport(const PollAttempt& attempt, Ref<Site> siteBeforePolls) {
    const Ref<Activity> activity = attempt.timedRecord.As<Activity>();
    if (!IsReportMissing(*activity))
        return;
    const bool concernsPlayer = activity->OwnedByMe() || IsOnScreen(*activity);
    if (!concernsPlayer)
        return;
    // `CheckReport` finds out with this whether the site has changed since.
    if (!siteBeforePolls)
        siteBeforePolls = RealmStore::Instance().sites.Get(activity->SiteKey());

    const Completion<> checkReport{this, [=, this] { CheckReport(attempt, siteBeforePolls); }};
    EncounterAPI::GetEncounterReports(
        {attempt.id}, /*limit=*/1, OnAnswer(checkReport),
        [checkReport](const Value&, const std::string&) { checkReport(); }, /*retry=*/true);
    // With a WebSocket, the server pushes the site.
    if (!IsWebSocketConnected())
        PollSiteOf(*activity, siteBeforePolls);
}

void RealmCompletionPolls::CheckReport(const PollAttempt& attempt, const Ref<Site>& siteBeforePolls) {
    const Ref<Activity> activity = attempt.timedRecord.As<Activity>();
    const Ref<EncounterReport> report = FindReportOf(*activity);
    // Whether the store still has this version of the site.
    const auto isSiteUnchanged = [siteBeforePolls] { return !IsSitePolled(siteBeforePolls); };
    if (!report) {
        const PollAttempt next = attempt.Next();
        ScheduleReportPoll(next, next.backOff, siteBeforePolls);
    } else if (isSiteUnchanged()) {
        // The report can arrive before the fight ends. So this waits for twice the time that the fight still takes, but
        // at most for `maxSitePollDelay`. If the fight has already ended, the time is negative, and the poll runs at
        // the next tick.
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
