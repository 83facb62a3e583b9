#include "game/common/characters/flat_figure.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"

namespace Pellory {

void FlatFigure::OnLateUpdate() {
    const auto camera = Camera::Main();
    if (!camera)
        return;
    const Quaternion view = camera->Node().Rotation();
    const float heading = (view.Inverse() * Node().Parent()->Rotation() * Vector3::Forward()).x;
    Vector3 scale = Node().LocalScale();
    // A character that walks straight towards the camera or away from it keeps looking to the same side as before.
    if (std::abs(heading) > 0.05f)
        scale.x = std::copysign(scale.x, heading);
    Node().SetRotation(view);
    Node().SetLocalScale(scale);
}

const Registration flatFigure([](TypeRegistry& types) { types.Add<FlatFigure>(); });

} // namespace Pellory
