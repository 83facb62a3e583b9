#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_object.h"
#include "observation/simple_observable.h"

namespace Engine {
class Camera;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// Marks a rectangle of the interface that pointers must not cover. These pointers stand at the edge of the screen, and
/// show where places outside the screen are.
class UIHitbox final : public Component {
public:
    void AddToRealmDiscovery();
    void RemoveFromRealmDiscovery();
    /// Returns false while the rectangle's view is hidden.
    bool IsShown() const;
    /// Returns whether the rectangle has changed, appeared or disappeared since the last call.
    bool DetectChange();

    static void Describe(Fields<UIHitbox>& fields);

    /// By default, the rectangle of this component's node.
    Handle<RectTransform> hitbox;
    float softnessOffset = 0;
    bool soft = false;

protected:
    void OnCreate() override;
    void OnEnable() override { AddToRealmDiscovery(); }
    void OnDisable() override { RemoveFromRealmDiscovery(); }

private:
    std::array<Vector3, 4> cornersAtLastCall;
    bool wasShownAtLastCall = false;
};

/// Gives the other scenes access to objects of the persistent scene.
class PersistentReferenceSingleton final : public SingletonBehaviour<PersistentReferenceSingleton> {
public:
    void AddUIHitbox(const Handle<UIHitbox>& hitbox);
    void RemoveUIHitbox(const Handle<UIHitbox>& hitbox);

    static void Describe(Fields<PersistentReferenceSingleton>& fields);

    Handle<Camera> uiCamera;
    ObservableObject<bool> isChatShowing{true};
    std::vector<Handle<UIHitbox>> uiElements;
    /// Whether `uiElements` has changed since the observers were last notified.
    bool uiListDirty = false;
    SimpleObservable<> uiListObservable;

private:
    void OnUpdate() override;
};

} // namespace Pellory
