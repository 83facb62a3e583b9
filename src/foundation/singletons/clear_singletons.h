#pragma once

#include "engine/scene/component.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Clears all registered singletons when it is created. It must be the first component in the first scene, so that a
/// restart clears the old singletons before that scene creates its own.
class ClearSingletons : public Component {
protected:
    void OnCreate() override { SingletonUtility::ClearSingletonInstances(); }
};

} // namespace Nuvo
