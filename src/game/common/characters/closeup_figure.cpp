#include "game/common/characters/closeup_figure.h"

#include "engine/camera/camera.h"
#include "runtime/fields.h"

namespace Pellory {

Handle<Camera> CloseupFigure::FindCamera() const {
    Handle<Camera> nearest;
    float least = INFINITY;
    for (const Handle<Camera>& camera : Camera::DrawOrder()) {
        const float distance = (camera->Node().Position() - Node().Position()).SqrMagnitude();
        if (camera->Sees(Node()) && distance < least) {
            least = distance;
            nearest = camera;
        }
    }
    return nearest;
}

void CloseupFigure::OnLateUpdate() {
    const Handle<Camera> camera = FindCamera();
    if (!camera)
        return;
    const Quaternion view = camera->Node().Rotation();
    const float turn = (view.Inverse() * Node().Parent()->Rotation() * Vector3::Forward()).x;
    Node().SetRotation(view);
    for (const auto& [node, depth] : parts) {
        const Vector3 position = node->LocalPosition();
        node->SetLocalPosition({depth * turn, position.y, position.z});
    }
}

void CloseupFigure::Part::Describe(Fields<Part>& fields) {
    fields.Add("node", &Part::node).Add("depth", &Part::depth);
}

void CloseupFigure::Describe(Fields<CloseupFigure>& fields) {
    fields.Add("parts", &CloseupFigure::parts);
}

} // namespace Pellory
