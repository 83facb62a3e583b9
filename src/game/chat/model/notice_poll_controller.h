#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Pellory {

/// Asks for the notices that the subscription has lost. While that is down, the ordinary polls bring them.
/// It must be enabled after the login, once the game configuration is there.
class NoticePollController : public SingletonBehaviour<NoticePollController> {
protected:
    void OnEnable() override;

private:
    void OnNoticesUpdate();
    /// Polls for a gap once it has stayed open for the configured delay.
    Routine PerformBackupNoticePoll();
    /// Polls whenever no notices have come for the configured period, since a lost last one leaves no gap.
    Routine PerformPeriodicBackupNoticePoll();
    void Poll(bool isForGap);

    /// The periodic poll does not count, since it may not have asked for a gap that opens meanwhile.
    bool isGapPollInFlight = false;
};

} // namespace Pellory
