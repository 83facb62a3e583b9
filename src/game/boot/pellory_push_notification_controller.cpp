/*
 * Holds back `Initialize` until an unfolding step is reached: the step is checked once at the
 * start, then whenever its key changes.
 */
#include "game/boot/pellory_push_notification_controller.h"

#include "engine/data/type_registry.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"

namespace Pellory {

void PelloryPushNotificationController::OnStart() {
    PushNotificationController::OnStart();
    // The base class may already have initialized push in its own `OnStart`.
    if (initialized)
        return;
    observations.ObserveKey(UnfoldingStore::Instance().userUnfoldings, UnfoldingStep::NOTIFICATION_PROMPT,
                            {this, [this](int, int) { InitializeIfUnfolded(); }});
    // Covers a step that was reached before the observation began.
    InitializeIfUnfolded();
}

void PelloryPushNotificationController::InitializeIfUnfolded() {
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::NOTIFICATION_PROMPT))
        return;
    // Later changes of the step must not initialize again.
    observations.Clear();
    Initialize();
}

const Registration pelloryPushNotificationController([](TypeRegistry& types) {
    types.Add<PelloryPushNotificationController>();
});

} // namespace Pellory
