#include "game/chat/model/notice_poll_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/core/api/poll_api.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/time_sync_store.h"
#include "net/remote_client_utility.h"

#include <cmath>

namespace Pellory {
namespace {

bool IsWebSocketConnected() {
    return ConnectivityStore::Instance().SubscriptionConnected();
}

/// Returns how many seconds the timestamp and the present are apart. If the clock was set back, a negative result would
/// delay the next poll until the clock had caught up, so the result is never negative.
double SecondsSince(double clientTimestamp) {
    return std::abs(TimeSyncStore::CurrentClientTimestamp() - clientTimestamp);
}

} // namespace

void NoticePollController::OnEnable() {
    // Registers this singleton, because a restart destroys only registered ones. Usually the first call of `Instance`
    // does this, but nobody calls it for this class.
    SetInstance(this);
    CoroutineRunner::Instance().StartCoroutine({this, &NoticePollController::PerformPeriodicBackupNoticePoll});
    // If notice ids are missing, a push may have been lost, and `OnNoticesUpdate` may start a poll.
    for (auto& [category, idGaps] : NoticeStore::Instance().missingNoticeIdsToTimestamps)
        idGaps.Observe({this, &NoticePollController::OnNoticesUpdate});
}

void NoticePollController::OnNoticesUpdate() {
    if (!isMissingNoticesPollInFlight && NoticeStoreUtils::GetOldestMissingNoticeTimestamp())
        CoroutineRunner::Instance().StartCoroutine({this, &NoticePollController::PerformBackupNoticePoll});
}

Routine NoticePollController::PerformBackupNoticePoll() {
    const int delay = ConfigStore::Config().noticesBackupPollDelay;
    double wait = delay;
    do {
        co_await Seconds(wait);
        const std::optional<double> missingSince = NoticeStoreUtils::GetOldestMissingNoticeTimestamp();
        // While the WebSocket is disconnected, `PollController` polls for new notices.
        if (!IsWebSocketConnected() || !missingSince)
            co_return;
        // The notice for which this wait began may have arrived, while others are missing since a later time. Only
        // whole seconds count, as in the configured delay.
        wait = delay - std::trunc(SecondsSince(*missingSince));
    } while (wait > 0);
    Poll(/*isForMissingNotices=*/true);
}

Routine NoticePollController::PerformPeriodicBackupNoticePoll() {
    const int period = ConfigStore::Config().noticesPeriodicBackupPollPeriod;
    // With a period of 0, the loop below would poll in every frame.
    if (period <= 0)
        co_return;
    double wait = period;
    while (true) {
        co_await Seconds(wait);
        wait = period;
        // While the WebSocket is disconnected, `PollController` polls for new notices.
        if (!IsWebSocketConnected())
            continue;
        const double secondsWithoutNotices = SecondsSince(NoticeStore::Instance().lastNoticesReceivedTimestamp);
        if (secondsWithoutNotices >= period)
            Poll(/*isForMissingNotices=*/false);
        else
            wait = std::ceil(period - secondsWithoutNotices);
    }
}

// Asks for the missing notices even if the poll was started for another reason.
void NoticePollController::Poll(bool isForMissingNotices) {
    const auto endPoll = [this, isForMissingNotices] {
        if (isForMissingNotices)
            isMissingNoticesPollInFlight = false;
    };
    const auto onSuccess = [this, endPoll,
                            missingIdsAtCall = NoticeStore::Instance().GetMissingNoticeIds()](const Value&) {
        endPoll();
        // This poll has asked for all notices that were missing at the call. If the answer lacks some of them, this
        // stops asking for them.
        NoticeStore::Instance().GiveUpMissingNotices(missingIdsAtCall);
        // Can start another poll later, for notices that the client has found missing since the call.
        OnNoticesUpdate();
    };
    const auto onFailure = [endPoll](const Value& data, const std::string& message) {
        endPoll();
        Logging::LogError("Error when polling notices: {0}", RemoteClientUtility::GetErrorMessage(data, message));
    };
    if (isForMissingNotices)
        isMissingNoticesPollInFlight = true;
    PollAPI::PollNotices(/*noticesLastIdMap=*/NoticeStoreUtils::GetNoticeIdsToPoll(), {this, onSuccess},
                         {this, onFailure}, /*retry=*/true);
}

const Registration noticePollController([](TypeRegistry& types) { types.Add<NoticePollController>(); });

} // namespace Pellory
