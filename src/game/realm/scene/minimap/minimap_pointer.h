#pragma once

#include "game/realm/scene/minimap/minimap_marker.h"

namespace Engine {
class Image;
}

namespace Nuvo {
class AddressableImageWrapper;
}

namespace Pellory {

/// A marker that can be tapped.
class MinimapPointer final : public MinimapMarker, public IPoolableLifecycleListener {
public:
    /// Nothing takes the picture away again, as its return to the pool does.
    void UpdateIcon(const std::optional<std::string>& address);

    void OnPointerSelected();
    void OnDespawned() override;

    static void Describe(Fields<MinimapPointer>& fields);

    /// What it stands for, such as a user id.
    int modelId = 0;
    Callback<void(MinimapPointer&)> pointerSelected;

private:
    /// Without one, it looks as its template does.
    Handle<Image> iconImage;
    Ref<AddressableImageWrapper> icon;
};

} // namespace Pellory
