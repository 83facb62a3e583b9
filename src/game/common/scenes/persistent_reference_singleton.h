#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_object.h"
#include "observation/simple_observable.h"

namespace Engine {
class Camera;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// While it is enabled, the realm map's off-screen pointers keep clear of its rectangle.
class UIHitbox final : public Component {
public:
    void AddToRealmDiscovery();
    void RemoveFromRealmDiscovery();
    /// Whether its rectangle lies elsewhere than at the last call.
    bool TakeChange();

    static void Describe(Fields<UIHitbox>& fields);

    /// Its own, unless another is given.
    Handle<RectTransform> hitbox;
    float softnessOffset = 0;
    bool soft = false;

protected:
    void OnCreate() override;
    void OnEnable() override { AddToRealmDiscovery(); }
    void OnDisable() override { RemoveFromRealmDiscovery(); }

private:
    std::array<Vector3, 4> knownCorners;
};

/// What the changing scenes need to reach in the persistent one.
class PersistentReferenceSingleton final : public SingletonBehaviour<PersistentReferenceSingleton> {
public:
    void AddUIHitbox(const Handle<UIHitbox>& hitbox);
    void RemoveUIHitbox(const Handle<UIHitbox>& hitbox);

    static void Describe(Fields<PersistentReferenceSingleton>& fields);

    Handle<Camera> uiCamera;
    ObservableObject<bool> isChatShowing{true};
    std::vector<Handle<UIHitbox>> uiElements;
    /// Stays set until there is an observer to tell.
    bool uiListDirty = false;
    SimpleObservable<> uiListObservable;

private:
    void OnUpdate() override;
};

} // namespace Pellory
