#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Pellory {

/// While the WebSocket is connected, polls for notices whose pushes may have been lost. While it is disconnected,
/// `PollController` polls for new notices. This component must be enabled after the login, because it needs the game's
/// configuration.
class NoticePollController : public SingletonBehaviour<NoticePollController> {
protected:
    void OnEnable() override;

private:
    void OnNoticesUpdate();
    /// Waits until notices have been missing for the configured delay, and then polls. Doesn't poll if they have
    /// arrived by then, or if the WebSocket is disconnected.
    Routine PerformBackupNoticePoll();
    /// While the WebSocket is connected, polls whenever no notice has arrived for the configured period. If the push
    /// with the latest notice was lost, the client can't know this before another notice arrives.
    Routine PerformPeriodicBackupNoticePoll();
    void Poll(bool isForMissingNotices);

    /// Whether a poll is under way that was started because notices are missing. Periodic polls don't set this, because
    /// they may have been sent before the client noticed the missing ids.
    bool isMissingNoticesPollInFlight = false;
};

} // namespace Pellory
