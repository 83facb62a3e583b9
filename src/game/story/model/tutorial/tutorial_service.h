#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

struct TutorialCheckpointHook;
struct TutorialConversation;

/// Records the player's progress in the tutorial, on the server and on the device.
class TutorialService {
public:
    /// This and the next function report the start and the end of a stage to the server. After each failure, they run
    /// `failure` and try again later. Until the report is accepted, further reports of the same stage are ignored.
    static void ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success = {},
                                         RemoteFailureCallback<> failure = {});
    static void ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success = {},
                                    RemoteFailureCallback<> failure = {});

    /// Remembers that the player has reached a checkpoint. Before the login, this and the next function keep their data
    /// only in memory, and not on the device.
    static void MarkTutorialCheckpoint(const TutorialCheckpointHook& hook);
    static void MarkTutorialConversationDisplayed(const TutorialConversation& conversation);
};

} // namespace Pellory
