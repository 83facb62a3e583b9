/*
 * Gives a reward for watching a video, and uses this to shorten research and construction timers.
 * Each request copies what it needs from the view into a `VideoRequest`, which the later callbacks
 * carry along. With a watch limit, the limit is checked first, then a ticket is requested, and
 * only then does the shared path in `ShowVideo` run. That path either skips the video or shows it,
 * and logs an event at each stage. A speedup redeems its ticket last, after looking up the timer
 * again.
 */
#include "game/store/ui/ui_rewarded_video_service.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/home/ui/ui_home_service.h"
#include "game/research/ui/ui_requirement_service.h"
#include "game/store/model/video/rewarded_video_controller.h"
#include "runtime/text.h"
#include "ui/views/view_controller.h"

namespace Pellory {
namespace {

/// The data for showing a video and for reporting its end. It is copied from the view, because the view may close
/// before the video ends.
struct VideoRequest {
    // Null `settings` are replaced by a new object with the default messages, so later code reads
    // `texts` without a null check.
    VideoRequest(const ViewController& view, const std::string& rewardName,
                 const Ref<RewardedVideoDisplaySetting>& settings, Completion<> failure,
                 const DictionaryRef& additionalEventData)
        : placement(view.viewAddress), eventData{{"placement", placement}, {"reward", rewardName}},
          texts(settings ? settings : New<RewardedVideoDisplaySetting>()), failure(std::move(failure)) {
        for (const auto& [key, value] : additionalEventData)
            eventData.Set(key, value);
    }

    // Callers return right after this, so `success` can't run for a request that has failed here.
    void Fail(const LocalizedString& reason) const {
        ShowErrorMessageToPlayer(reason);
        failure();
    }

    // Must stay declared before `eventData`. Members are initialized in the order of their
    // declaration, and `eventData` reads `placement`.
    std::string placement;
    DictionaryRef eventData;
    Ref<RewardedVideoDisplaySetting> texts;
    Completion<> failure;
};

bool CanVideoSpeedUp(TimerType type) {
    return type == TimerType::RESEARCH || type == TimerType::CONSTRUCTION;
}

// Runs `success` at once for players who may skip ads, otherwise only after a fully watched video.
// In the path with a watch limit, this runs after the ticket has arrived, so skipping the video
// avoids neither the limit nor the ticket.
void ShowVideo(const VideoRequest& request, const Completion<>& success) {
    if (RewardedVideoService::SkipAdsAllowed()) {
        SharedMetricsManager::LogEvent(UIRewardedVideoService::SKIP_REWARDED_AD_EVENT, request.eventData);
        return success();
    }
    // Logged before the availability check, so requests that find no video are counted too. A
    // request without a matching completion event therefore means that no video was available or
    // that it wasn't finished.
    SharedMetricsManager::LogEvent(UIRewardedVideoService::REQUEST_REWARDED_AD_EVENT, request.eventData);
    RewardedVideoController* ads = RewardedVideoController::TryInstance();
    if (!ads || !ads->IsRewardedVideoAvailable())
        return request.Fail(request.texts->noRewardedVideoErrorText);
    // Captures copies, because the video can end after this function has returned and the caller's
    // temporary request is gone.
    const auto onEnd = [request, success](bool watched) {
        if (!watched)
            return request.Fail(request.texts->didNotFinishRewardedVideoErrorText);
        SharedMetricsManager::LogEvent(UIRewardedVideoService::COMPLETE_REWARDED_AD_EVENT, request.eventData);
        success();
    };
    ads->ShowRewardedVideo(onEnd, request.placement);
}

} // namespace

void RewardedVideoDisplaySetting::Describe(Fields<RewardedVideoDisplaySetting>& fields) {
    fields.Add("noRewardedVideoErrorText", &RewardedVideoDisplaySetting::noRewardedVideoErrorText)
        .Add("didNotFinishRewardedVideoErrorText", &RewardedVideoDisplaySetting::didNotFinishRewardedVideoErrorText)
        .Add("watchLimitReachedErrorText", &RewardedVideoDisplaySetting::watchLimitReachedErrorText);
}

void UIRewardedVideoService::ShowRewardedVideo(const ViewController& presentingViewController,
                                               const std::string& rewardName,
                                               const Ref<RewardedVideoDisplaySetting>& settings, Completion<> success,
                                               Completion<> failure, const DictionaryRef& additionalEventData) {
    ShowVideo({presentingViewController, rewardName, settings, std::move(failure), additionalEventData}, success);
}

void UIRewardedVideoService::ShowRewardedVideoWithWatchLimit(const ViewController& presentingViewController,
                                                             RewardedVideoRewardType rewardType, int targetType,
                                                             int targetKey, const std::string& rewardName,
                                                             const Ref<RewardedVideoDisplaySetting>& settings,
                                                             RewardedVideoTicketCallback success, Completion<> failure,
                                                             const DictionaryRef& additionalEventData) {
    // `failure` is copied here, not moved, because `onFailure` below needs it as well.
    const VideoRequest request(presentingViewController, rewardName, settings, failure, additionalEventData);
    // Checked before the ticket is requested, so a player at the limit causes neither a ticket
    // request nor a logged event.
    if (RewardedVideoService::HasReachedWatchLimitForType(rewardType))
        return request.Fail(request.texts->watchLimitReachedErrorText);
    const auto onTicket = [request, success](const Ref<RewardedVideoWatch>& ticket) {
        // `ShowVideo` knows nothing of tickets, so the ticket is bound into a callback without
        // arguments.
        ShowVideo(request, [success, ticket] { success(ticket); });
    };
    const auto onFailure = [failure](const Value&, const std::string&) { failure(); };
    // The ticket is only valid for this target, such as a timer with its type and its id.
    RewardedVideoService::RequestTicketForTarget(rewardType, targetType, targetKey, onTicket,
                                                 GetPlayerFacingFailureCallback(onFailure));
}

bool UIRewardedVideoService::CanSpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker) {
    return CanVideoSpeedUp(timerTracker.GetTimerType()) && timerTracker.CanBeSpedUpWithVideo();
}

void UIRewardedVideoService::SpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker,
                                                      const Ref<RewardedVideoDisplaySetting>& settings,
                                                      const ViewController& requestingViewController,
                                                      const Handle<SceneNode>& rewardBurstOrigin) {
    const TimerType type = timerTracker.GetTimerType();
    // `redeem` treats every type other than research as construction, so other types must be
    // turned away here.
    if (!CanVideoSpeedUp(type))
        return;
    // The type and the id are copied because `redeem` runs later and must not rely on the
    // reference to the tracker.
    const int id = static_cast<int>(timerTracker.Id());
    const auto redeem = [type, id, rewardBurstOrigin](const Ref<RewardedVideoWatch>& ticket) {
        // Do nothing if the timer has ended during the video, for example because other players have helped.
        const Ref<AbstractTimerTracker> timer = TimerTrackingController::Instance().GetTracker(type, id);
        if (!timer || !timer->IsOngoing())
            return;
        if (type == TimerType::RESEARCH)
            UIRequirementService::SpeedupResearchRewardedVideo(ticket->ticketId, id, rewardBurstOrigin);
        else
            UIHomeService::ConstructionSpeedupRewardedVideo(ticket->ticketId, id);
    };
    // A type whose text is "RESEARCH" gives "speedup-research".
    const std::string rewardName = "speedup-" + ToLower(ToText(type));
    // The report about the video also says what the timer brings about, such as a research and its new level.
    ShowRewardedVideoWithWatchLimit(
        requestingViewController, RewardedVideoRewardType::SPEEDUP, /*targetType=*/static_cast<int>(type),
        /*targetKey=*/id, rewardName, settings, redeem, /*failure=*/nullptr,
        {{"target_id", timerTracker.GetFireResultId()}, {"target_value", timerTracker.GetFireResultValue()}});
}

void UIRewardedVideoService::ReceivedRewardedVideoRevenue(const DictionaryRef& adInfo) {
    SharedMetricsManager::LogAdRevenue(adInfo.Get("value").AsOrDefault<double>(),
                                       adInfo.Get("currency").AsOrDefault<std::string>(), adInfo);
}

const Registration uiRewardedVideoService([](TypeRegistry& types) { types.Add<RewardedVideoDisplaySetting>(); });

} // namespace Pellory
