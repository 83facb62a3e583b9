#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The body of a character in close-up, made of flat pictures that always face the camera. When the parent node turns,
/// each picture moves sideways by a different distance, so that the character seems to turn.
class CloseupFigure final : public Component {
public:
    struct Part {
        Handle<SceneNode> node;
        /// How far the part is in front of the character's axis. Parts behind the axis have a negative depth.
        float depth = 0;

        static void Describe(Fields<Part>& fields);
    };

    static void Describe(Fields<CloseupFigure>& fields);

private:
    void OnLateUpdate() override;

    Handle<Camera> FindCamera() const;

    std::vector<Part> parts;
};

} // namespace

Handle<Camera> CloseupFigure::FindCamera() const {
    Handle<Camera> nearest;
    float leastSquaredDistance = INFINITY;
    for (const Handle<Camera>& camera : Camera::DrawOrder()) {
        const float squaredDistance = (camera->Node().Position() - Node().Position()).SqrMagnitude();
        if (camera->Sees(Node()) && squaredDistance < leastSquaredDistance) {
            leastSquaredDistance = squaredDistance;
            nearest = camera;
        }
    }
    return nearest;
}

void CloseupFigure::OnLateUpdate() {
    const Handle<Camera> camera = FindCamera();
    if (!camera)
        return;
    const Quaternion cameraRotation = camera->Node().Rotation();
    const Vector3 headingInView = cameraRotation.Inverse() * Node().Parent()->Rotation() * Vector3::Forward();
    Node().SetRotation(cameraRotation);
    // Moves the parts sideways, each in proportion to its depth, so that the character seems to turn.
    for (const auto& [node, depth] : parts) {
        const Vector3 position = node->LocalPosition();
        node->SetLocalPosition({depth * headingInView.x, position.y, position.z});
    }
}

void CloseupFigure::Part::Describe(Fields<Part>& fields) {
    fields.Add("node", &Part::node).Add("depth", &Part::depth);
}

void CloseupFigure::Describe(Fields<CloseupFigure>& fields) {
    fields.Add("parts", &CloseupFigure::parts);
}

const Registration closeupFigure([](TypeRegistry& types) { types.Add<CloseupFigure>(); });

} // namespace Pellory
