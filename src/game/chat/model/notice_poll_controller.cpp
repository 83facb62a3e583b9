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

bool IsSubscribed() {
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
    for (auto& [category, missing] : NoticeStore::Instance().missingNoticeIdsToTimestamps)
        missing.Observe({this, &NoticePollController::OnNoticesUpdate});
}

void NoticePollController::OnNoticesUpdate() {
    if (!isGapPollInFlight && NoticeStoreUtils::GetOldestMissingNoticeTimestamp())
        CoroutineRunner::Instance().StartCoroutine({this, &NoticePollController::PerformBackupNoticePoll});
}

Routine NoticePollController::PerformBackupNoticePoll() {
    const int delay = ConfigStore::Config().noticesBackupPollDelay;
    double wait = delay;
    do {
        co_await Seconds(wait);
        const std::optional<double> seen = NoticeStoreUtils::GetOldestMissingNoticeTimestamp();
        if (!IsSubscribed() || !seen)
            co_return;
        wait = delay - std::trunc(SecondsSince(*seen));
    } while (wait > 0);
    Poll(/*isForGap=*/true);
}

Routine NoticePollController::PerformPeriodicBackupNoticePoll() {
    const int period = ConfigStore::Config().noticesPeriodicBackupPollPeriod;
    // With a period of 0, the loop below would poll in every frame.
    if (period <= 0)
        co_return;
    double wait = period;
    while (true) {
        co_await Seconds(std::exchange(wait, period));
        if (!IsSubscribed())
            continue;
        const double quiet = SecondsSince(NoticeStore::Instance().lastNoticesReceivedTimestamp);
        if (quiet >= period)
            Poll(/*isForGap=*/false);
        else
            wait = std::ceil(period - quiet);
    }
}

void NoticePollController::Poll(bool isForGap) {
    const NoticeStore& store = NoticeStore::Instance();
    const auto end = [this, isForGap] { isGapPollInFlight = isGapPollInFlight && !isForGap; };
    const auto onSuccess = [this, end, asked = store.GetMissingNoticeIds(),
                            timesNoticesReceived = store.noticesReceivedCount](const Value&) {
        end();
        // The server has answered the request for all missing notices. Notices that are still missing no longer exist
        // there, so this stops asking for them.
        NoticeStore& store = NoticeStore::Instance();
        if (store.noticesReceivedCount > timesNoticesReceived)
            store.GiveUpMissingNotices(asked);
        else
            store.ClearMissingNotices();
        OnNoticesUpdate();
    };
    const auto onFailure = [end](const Value& data, const std::string& message) {
        end();
        Logging::LogError("Error when polling notices: {0}", RemoteClientUtility::GetErrorMessage(data, message));
    };
    isGapPollInFlight |= isForGap;
    PollAPI::PollNotices(NoticeStoreUtils::GetNoticeIdsToPoll(), {this, onSuccess}, {this, onFailure}, true);
}

const Registration noticePollController([](TypeRegistry& types) { types.Add<NoticePollController>(); });

} // namespace Pellory
