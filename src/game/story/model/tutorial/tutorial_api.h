#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The calls of the tutorial. Use `TutorialService` to report stages, because it repeats failed calls.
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
