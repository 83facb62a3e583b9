#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/home/scene/interior_camera_controller.h"

namespace Pellory {

/// Gives access to the camera of the home scene. The instance exists as long as this scene.
class HomeSceneReferences final : public SingletonBehaviour<HomeSceneReferences> {
public:
    static void Describe(Fields<HomeSceneReferences>& fields);

    Handle<InteriorCameraController> homeCamera;

protected:
    void OnCreate() override { SetInstance(this); }
};

} // namespace Pellory
