/*
 * Sends the tutorial's progress to the server, passing the caller's callbacks to `Call` and the
 * retry flag to `OverSocket`.
 */
#include "game/story/model/tutorial/tutorial_api.h"

namespace Pellory {

void TutorialAPI::ReportDownloadStep(bool finished, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                     bool retry) {
    Call("game/tutorial/set_first_download/", {{"finished", finished}}, success, failure, OverSocket(retry));
}

// Must keep the same signature as `ReportTutorialStageStart`, because `TutorialService` stores a
// pointer to either function in the same member of its `Report`, and calls it from there.
void TutorialAPI::ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/tutorial/set_tutorial_stage/", {{"tutorial_track", track}, {"tutorial_stage", stage}}, success, failure,
         OverSocket(retry));
}

void TutorialAPI::ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success,
                                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/tutorial/on_tutorial_stage_starts/", {{"tutorial_track", track}, {"tutorial_stage", stage}}, success,
         failure, OverSocket(retry));
}

} // namespace Pellory
