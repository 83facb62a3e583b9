#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The tutorial's calls. Report stages through `TutorialService`, which sees that they arrive.
class TutorialAPI : public BaseAPI {
public:
    static void ReportDownloadStep(bool finished, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                   bool retry);
    static void ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success,
                                    RemoteFailureCallback<> failure, bool retry);
    static void ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success,
                                         RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
