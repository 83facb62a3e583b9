/*
 * Runs the loop that adds automatic production to `ResourceStore`. Enabling the component starts
 * the loop and disabling it stops it, while `previousUpdateTime` survives in between.
 */
#include "game/inventory/model/resource_update_controller.h"

#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/routine.h"
#include "game/core/stores/config_store.h"
#include "game/inventory/model/resource_store.h"

namespace Pellory {

void ResourceUpdateController::OnCreate() {
    // The first instance stays, and a later one destroys its own node.
    if (HasInstance() && &Instance() != this)
        Node().Destroy();
    else
        SetInstance(this);
}

void ResourceUpdateController::OnEnable() {
    if (ConfigStore::Config().isPassiveResourceCollection)
        StartRoutine(Tick());
}

Routine ResourceUpdateController::Tick() {
    // If this component was disabled for some time, the production goes on from the last update.
    if (!previousUpdateTime)
        previousUpdateTime = Time::GameTime();
    while (true) {
        co_await Seconds(nextTickDelay);
        // Takes the old time and stores the new one in a single step, so successive spans join
        // without a gap or an overlap, even if a tick comes late.
        const double startTime = *std::exchange(previousUpdateTime, Time::GameTime());
        ResourceStore::Instance().ProduceSince(startTime);
    }
}

const Registration resourceUpdateController([](TypeRegistry& types) { types.Add<ResourceUpdateController>(); });

} // namespace Pellory
