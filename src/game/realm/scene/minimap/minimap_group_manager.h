#pragma once

#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Shows where the player's crewmates live.
class MinimapGroupManager final : public AbstractMinimapManager {
public:
    static void Describe(Fields<MinimapGroupManager>& fields);

protected:
    void Start() override;
    void Cleanup() override { sitePointers.Clear(); }
    void OnCameraMoved() override;

private:
    void UpdateSitePointers();
    /// Opens the crewmate's profile.
    void OnMemberPointerSelected(MinimapPointer& pointer);

    ViewLayerPair memberInfoView;
    /// By user id.
    MinimapPointers<int> sitePointers;
};

} // namespace Pellory
