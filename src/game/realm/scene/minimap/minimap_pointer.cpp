/*
 * Gives a pooled marker an icon and reports its selection. The image wrapper is created at the
 * first icon change and reused afterwards, and despawning clears the icon so that a reused marker
 * doesn't start with the old picture.
 */
#include "game/realm/scene/minimap/minimap_pointer.h"

#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/graphics/addressable_image_wrapper.h"

namespace Pellory {

void MinimapPointer::UpdateIcon(const std::optional<std::string>& address) {
    if (!iconImage)
        return;
    if (!icon)
        icon = New<AddressableImageWrapper>(iconImage);
    icon->UpdateImage(address);
}

// The callback receives the marker itself, so one handler can serve many markers.
void MinimapPointer::OnPointerSelected() {
    if (pointerSelected)
        pointerSelected(*this);
}

void MinimapPointer::OnDespawned() {
    UpdateIcon(std::nullopt);
}

void MinimapPointer::Describe(Fields<MinimapPointer>& fields) {
    fields.Inherit<PoolableUIObject>().Add("icon", &MinimapPointer::iconImage);
}

const Registration minimapPointer([](TypeRegistry& types) {
    types.Add<MinimapPointer>().Method("OnPointerSelected", &MinimapPointer::OnPointerSelected);
});

} // namespace Pellory
