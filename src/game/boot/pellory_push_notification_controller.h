#pragma once

#include "app/push/push_notification_controller.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Starts push notifications when the player reaches the unfolding "NOTIFICATION_PROMPT", and asks for permission if
/// necessary. If `initializeOnStart` is set, starts them without waiting for that.
class PelloryPushNotificationController : public PushNotificationController {
public:
    void PreSingletonInstanceClear() override { observations.Clear(); }

protected:
    void OnStart() override;

private:
    void InitializeIfUnfolded();

    ObservationSet observations;
};

} // namespace Pellory
