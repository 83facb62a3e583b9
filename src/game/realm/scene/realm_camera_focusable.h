#pragma once

#include "runtime/callback.h"
#include "runtime/namespaces.h"

namespace Nuvo {
class BaseCameraFocusTargetComponent;
}

namespace Pellory {

struct RealmObject;

/// Implemented by object managers that have objects on which the camera can focus. To focus on an object or to open its
/// menu, the scene calls one manager after the other, until a manager returns true.
class IRealmCameraFocusable {
public:
    /// A callback that receives the component on which the camera can focus, or null if there is none.
    using FocusFound = Completion<void(Handle<BaseCameraFocusTargetComponent>)>;

    virtual ~IRealmCameraFocusable() = default;

    /// Finds the object's node, and passes its `BaseCameraFocusTargetComponent` to `onFind`, immediately or after
    /// loading. Returns false if this manager can't find the object. Some objects have no node, such as marches inside
    /// buildings. The manager then moves the camera there itself: it returns true, but doesn't run `onFind`.
    virtual bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) = 0;
    /// Opens the object's menu. Returns false if this manager can't do so.
    virtual bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>& realmObject) = 0;
    /// Called when the camera can leave an object that this manager has found, for example because the object's menu
    /// was closed.
    virtual void ReleaseFocusTargetComponent() = 0;
};

} // namespace Pellory
