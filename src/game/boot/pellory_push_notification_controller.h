#pragma once

#include "app/push/push_notification_controller.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Unless it is set to begin at its start, asks the player about notifications only once that has unfolded.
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
