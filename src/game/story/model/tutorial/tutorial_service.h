#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

struct TutorialCheckpointHook;
struct TutorialConversation;

/// Records the player's steps in the tutorial, on the server and on the device.
class TutorialService {
public:
    /// A report is sent again, after ever longer waits, until the server accepts it; `failure` hears of each failed
    /// attempt. Meanwhile another of the same stage is dropped, and neither of its callbacks runs.
    static void ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success = {},
                                         RemoteFailureCallback<> failure = {});
    static void ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success = {},
                                    RemoteFailureCallback<> failure = {});

    /// Before the login these two keep nothing on the device.
    static void MarkTutorialCheckpoint(const TutorialCheckpointHook& hook);
    static void MarkTutorialConversationDisplayed(const TutorialConversation& conversation);
};

} // namespace Pellory
