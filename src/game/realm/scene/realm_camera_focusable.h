#pragma once

#include "runtime/callback.h"
#include "runtime/namespaces.h"

namespace Nuvo {
class BaseCameraFocusTargetComponent;
}

namespace Pellory {

struct RealmObject;

/// An object manager whose objects the camera can focus on. The scene asks each in turn, until one answers true.
class IRealmCameraFocusable {
public:
    /// Gets null when there is nothing to focus on.
    using FocusFound = Completion<void(Handle<BaseCameraFocusTargetComponent>)>;

    virtual ~IRealmCameraFocusable() = default;

    /// True takes the request over. `onFind` then gets the component of the object's actor, now or once there is one.
    virtual bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) = 0;
    /// Whether it has opened the object's menu.
    virtual bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>& realmObject) = 0;
    /// The camera has let go of the target that this manager found.
    virtual void ReleaseFocusTargetComponent() = 0;
};

} // namespace Pellory
