#include "game/common/characters/flat_figure.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"

namespace Pellory {

void FlatFigure::OnLateUpdate() {
    const auto camera = Camera::Main();
    if (!camera)
        return;
    const Quaternion cameraRotation = camera->Node().Rotation();
    const Vector3 headingInView = cameraRotation.Inverse() * Node().Parent()->Rotation() * Vector3::Forward();
    Vector3 scale = Node().LocalScale();
    // A character that walks straight towards the camera or away from it keeps looking to the same side as before.
    if (std::abs(headingInView.x) > 0.05f)
        scale.x = std::copysign(scale.x, headingInView.x);
    Node().SetRotation(cameraRotation);
    Node().SetLocalScale(scale);
}

const Registration flatFigure([](TypeRegistry& types) { types.Add<FlatFigure>(); });

} // namespace Pellory
