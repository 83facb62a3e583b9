#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/home/scene/interior_camera_controller.h"

namespace Pellory {

/// How rooms, slots and screens find the home's camera. It lives as long as the home scene.
class HomeSceneReferences final : public SingletonBehaviour<HomeSceneReferences> {
public:
    static void Describe(Fields<HomeSceneReferences>& fields);

    Handle<InteriorCameraController> homeCamera;

protected:
    void OnCreate() override { SetInstance(this); }
};

} // namespace Pellory
