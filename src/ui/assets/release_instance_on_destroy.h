#pragma once

#include "engine/assets/addressables.h"
#include "engine/scene/component.h"

namespace Nuvo {

/// Marks a managed instance, which its owner simply destroys.
class ReleaseInstanceOnDestroy final : public Component {
protected:
    void OnDestroy() override { Addressables::ReleaseInstance(Node()); }
};

} // namespace Nuvo
