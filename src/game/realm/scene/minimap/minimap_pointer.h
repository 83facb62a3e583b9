#pragma once

#include "game/realm/scene/minimap/minimap_marker.h"

namespace Engine {
class Image;
}

namespace Nuvo {
class AddressableImageWrapper;
}

namespace Pellory {

/// A marker on the minimap that the player can tap.
class MinimapPointer final : public MinimapMarker, public IPoolableLifecycleListener {
public:
    /// Shows the picture with this asset address, or no picture if the address is null.
    void UpdateIcon(const std::optional<std::string>& address);

    void OnPointerSelected();
    void OnDespawned() override;

    static void Describe(Fields<MinimapPointer>& fields);

    /// The crewmate's user id if the marker stands for a crewmate's home, and otherwise 0.
    int modelId = 0;
    Callback<void(MinimapPointer&)> pointerSelected;

private:
    /// The image that `UpdateIcon` changes. If it is null, the marker always looks the same.
    Handle<Image> iconImage;
    Ref<AddressableImageWrapper> icon;
};

} // namespace Pellory
