#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
}

namespace Pellory {

struct Activity;

/// Shows an activity, such as a fight or a job, at its place in the city.
class ActivityActor final : public Component {
public:
    /// Must be called once, after the actor has been created.
    void Setup(const Ref<Activity>& activity);
    const Ref<Activity>& GetActivity() const { return activity; }

    /// Releases the camera immediately, because it needn't stay focused on an activity.
    void OnWillGainCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseAction);

    static void Describe(Fields<ActivityActor>& fields);

private:
    void UpdateModel(const Ref<Activity>& newActivity);
    void OnActivityUpdate(const Ref<Activity>& oldValue, const Ref<Activity>& newValue);

    Ref<Activity> activity;
    /// `fightNode` is shown during a fight, and `workNode` while a hero works at a job.
    Handle<SceneNode> fightNode;
    Handle<SceneNode> workNode;
};

} // namespace Pellory
