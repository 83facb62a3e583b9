#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Pellory {

/// Adds the production of the player's resources every second, between the updates from the server. Does nothing unless
/// the configuration says that resources are collected automatically.
class ResourceUpdateController : public SingletonBehaviour<ResourceUpdateController> {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { StopAllRoutines(); }

private:
    static constexpr float nextTickDelay = 1;

    Routine Tick();

    std::optional<double> previousUpdateTime;
};

} // namespace Pellory
