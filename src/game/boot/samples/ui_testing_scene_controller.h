#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Pellory {

/// Gives a scene that previews views the little of the game that they cannot do without.
class UITestingSceneController final : public SingletonBehaviour<UITestingSceneController> {
protected:
    void OnCreate() override;
    void OnStart() override;
};

} // namespace Pellory
