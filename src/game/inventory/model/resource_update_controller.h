#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Pellory {

/// Makes resources grow between the server's reports, where the configuration says that they are collected
/// passively. Once it is enabled again it makes up for the time that it was off.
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
