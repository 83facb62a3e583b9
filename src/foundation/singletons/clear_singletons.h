#pragma once

#include "engine/scene/component.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Clears every registered singleton when it is created. It stands first in the first scene, so
/// that a restart begins afresh without losing that scene's own singletons.
class ClearSingletons : public Component {
protected:
    void OnCreate() override { SingletonUtility::ClearSingletonInstances(); }
};

} // namespace Nuvo
