#pragma once

#include "platform/device/stand_in.h"
#include "runtime/object.h"

namespace Engine {

/// The local stand-in for the app store's question for a rating within the game. It shows nothing: it records what it
/// is asked, and is done at once.
class ReviewService : public StandIn<ReviewService> {
public:
    struct Operation : Object {
        bool isDone = false;
        bool hasFailed = false;
    };

    /// Must succeed before a flow can be launched.
    Ref<Operation> RequestReviewFlow() {
        ++requestCount;
        return Finished(failsToRequest);
    }

    /// Done once the player has closed it. Nobody learns whether they gave a rating.
    Ref<Operation> LaunchReviewFlow() {
        ++launchCount;
        return Finished(false);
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
