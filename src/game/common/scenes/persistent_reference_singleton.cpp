/*
 * Keeps a list of interface rectangles and tells observers when its membership changes. Hitboxes
 * join when enabled and leave when disabled, which only marks the list as dirty; the next update
 * notifies the observers once for all these changes. Movement and visibility aren't part of this,
 * so they have to be polled with `DetectChange`.
 */
#include "game/common/scenes/persistent_reference_singleton.h"

#include "engine/camera/camera.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

#include <algorithm>

namespace Pellory {

void UIHitbox::AddToRealmDiscovery() {
    if (PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance())
        references->AddUIHitbox(this);
}

void UIHitbox::RemoveFromRealmDiscovery() {
    if (PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance())
        references->RemoveUIHitbox(this);
}

bool UIHitbox::IsShown() const {
    const Handle<ViewController> view = GetComponentInParent<ViewController>();
    // A hitbox outside any view counts as shown.
    return !view || view->IsVisible();
}

bool UIHitbox::DetectChange() {
    // Both exchanges run before the comparison. Inside it, `||` could skip the second one and
    // leave an old visibility behind for the next call.
    const std::array<Vector3, 4> previousCorners = std::exchange(cornersAtLastCall, hitbox->WorldCorners());
    const bool wasShown = std::exchange(wasShownAtLastCall, IsShown());
    return cornersAtLastCall != previousCorners || wasShownAtLastCall != wasShown;
}

void UIHitbox::OnCreate() {
    if (!hitbox)
        hitbox = GetComponent<RectTransform>();
}

void UIHitbox::Describe(Fields<UIHitbox>& fields) {
    fields.Add("hitbox", &UIHitbox::hitbox)
        .Add("softnessOffset", &UIHitbox::softnessOffset)
        .Add("soft", &UIHitbox::soft);
}

void PersistentReferenceSingleton::AddUIHitbox(const Handle<UIHitbox>& hitbox) {
    // A repeated registration neither adds a second entry nor causes a notification.
    if (std::ranges::count(uiElements, hitbox) > 0)
        return;
    uiElements.push_back(hitbox);
    uiListDirty = true;
}

void PersistentReferenceSingleton::RemoveUIHitbox(const Handle<UIHitbox>& hitbox) {
    if (std::erase(uiElements, hitbox) > 0)
        uiListDirty = true;
}

void PersistentReferenceSingleton::OnUpdate() {
    // Without observers the flag stays set, so one that subscribes later is still notified at the
    // next update.
    if (!uiListDirty || uiListObservable.Count() == 0)
        return;
    uiListObservable.NotifyObservers();
    uiListDirty = false;
}

void PersistentReferenceSingleton::Describe(Fields<PersistentReferenceSingleton>& fields) {
    fields.Add("uiCamera", &PersistentReferenceSingleton::uiCamera);
}

const Registration persistentReferenceSingleton([](TypeRegistry& types) {
    types.Add<PersistentReferenceSingleton>().Add<UIHitbox>();
});

} // namespace Pellory
