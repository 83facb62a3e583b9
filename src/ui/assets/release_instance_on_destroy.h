#pragma once

#include "engine/assets/addressables.h"
#include "engine/scene/component.h"

namespace Nuvo {

/// Calls `Addressables::ReleaseInstance` when its node is destroyed, so that the node's owner doesn't have to do this.
class ReleaseInstanceOnDestroy final : public Component {
protected:
    void OnDestroy() override { Addressables::ReleaseInstance(Node()); }
};

} // namespace Nuvo
