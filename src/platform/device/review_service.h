#pragma once

#include "platform/device/stand_in.h"
#include "runtime/object.h"

namespace Engine {

/// A local stand-in for the dialog of the app store in which players can rate the game. It shows nothing. It only
/// counts the requests, which end at once.
class ReviewService : public StandIn<ReviewService> {
public:
    struct Operation : Object {
        bool isDone = false;
        bool hasFailed = false;
    };

    /// Prepares the dialog. It can only be shown after this has succeeded.
    Ref<Operation> RequestReviewFlow() {
        ++requestCount;
        return Finished(failsToRequest);
    }

    /// Shows the dialog. The operation is done when the player has closed the dialog. The store doesn't tell whether
    /// they have rated the game.
    Ref<Operation> LaunchReviewFlow() {
        ++launchCount;
        return Finished(/*hasFailed=*/false);
    }

    bool failsToRequest = false;
    int requestCount = 0;
    int launchCount = 0;

private:
    static Ref<Operation> Finished(bool hasFailed) {
        const auto operation = New<Operation>();
        operation->isDone = true;
        operation->hasFailed = hasFailed;
        return operation;
    }
};

} // namespace Engine
