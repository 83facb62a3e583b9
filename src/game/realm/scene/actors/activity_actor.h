#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
}

namespace Pellory {

struct Activity;

/// A fight, a job or the like, where it takes place.
class ActivityActor final : public Component {
public:
    /// To be called once, when the actor is made.
    void Setup(const Ref<Activity>& activity);
    const Ref<Activity>& GetActivity() const { return activity; }

    /// An activity never keeps the camera.
    void OnWillGainCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseAction);

    static void Describe(Fields<ActivityActor>& fields);

private:
    void UpdateModel(const Ref<Activity>& newActivity);
    void OnActivityUpdate(const Ref<Activity>& oldValue, const Ref<Activity>& newValue);

    Ref<Activity> activity;
    /// Shown for a fight, and for everything else.
    Handle<SceneNode> fight;
    Handle<SceneNode> work;
};

} // namespace Pellory
