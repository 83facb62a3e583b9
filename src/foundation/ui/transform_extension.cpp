/*
 * Resets, copies and reparents the local transforms of nodes, and assigns layers to whole
 * subtrees.
 */
#include "foundation/ui/transform_extension.h"

#include "engine/scene/layers.h"

namespace Nuvo {

void TransformExtension::SetToIndentity(SceneNode& node) {
    node.SetLocalPosition(Vector3::Zero());
    node.SetLocalRotation(Quaternion::Identity());
    node.SetLocalScale(Vector3::One());
}

void TransformExtension::SetParentKeepLocalTransform(SceneNode& node, const Handle<SceneNode>& parent) {
    // This is read before `SetParent`, because `Keep::World` changes the local position so that
    // the node stays where it is in the world.
    const Vector3 position = node.LocalPosition();
    node.SetParent(parent, Keep::World);
    node.SetLocalPosition(position);
}

void TransformExtension::SnapTo(SceneNode& node, const Handle<SceneNode>& parent, const SceneNode& destination) {
    node.SetParent(parent, Keep::World);
    // This must come after `SetParent`, which would otherwise change the copied local values
    // again.
    ChangeLocalPosition(node, destination);
}

void TransformExtension::ChangeLocalPosition(SceneNode& node, const SceneNode& destination) {
    node.SetLocalPosition(destination.LocalPosition());
    node.SetLocalRotation(destination.LocalRotation());
    node.SetLocalScale(destination.LocalScale());
}

void TransformExtension::RecursiveSetLayer(SceneNode& node, std::string_view layerName) {
    // The name is looked up once here, and the recursion passes on the index.
    RecursiveSetLayer(node, Layers::IndexOf(layerName));
}

void TransformExtension::RecursiveSetLayer(SceneNode& node, int layer) {
    node.SetLayer(layer);
    for (const Ref<SceneNode>& child : node.Children())
        RecursiveSetLayer(*child, layer);
}

} // namespace Nuvo
