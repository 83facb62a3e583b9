#pragma once

#include "game/realm/records/realm_key.h"
#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"

namespace Pellory {

/// Shows the player's home, and the player's marches as they walk.
class MinimapDiscoveryManager final : public AbstractMinimapManager {
public:
    void FrameUpdate() override;

    static void Describe(Fields<MinimapDiscoveryManager>& fields);

protected:
    void Start() override;
    void Cleanup() override;
    void OnCameraMoved() override;

private:
    void UpdateSitePointers();
    void UpdateMarchPointers();

    MinimapPointers<RealmKey> marchPointers;
    Handle<MinimapPointer> userSitePointer;
};

} // namespace Pellory
