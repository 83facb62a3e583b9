/*
 * Stores each transform relative to the parent and derives world values on demand. A setter that
 * changes a value calls `MarkMoved`, which marks the cached matrices of the subtree as stale, and
 * `LocalToWorld` rebuilds them when asked. The setters for world space first convert to local
 * values.
 */
#include "engine/scene/component.h"
#include "engine/scene/scene_node.h"

namespace Engine {

void SceneNode::SetLocalPosition(Vector3 position) {
    if (std::exchange(localPosition, position) != position)
        MarkMoved();
}

void SceneNode::SetLocalRotation(Quaternion rotation) {
    if (std::exchange(localRotation, rotation) != rotation)
        MarkMoved();
}

void SceneNode::SetLocalScale(Vector3 scale) {
    if (std::exchange(localScale, scale) != scale)
        MarkMoved();
}

Quaternion SceneNode::Rotation() const {
    return parent ? parent->Rotation() * localRotation : localRotation;
}

Vector3 SceneNode::WorldScale() const {
    return parent ? parent->WorldScale().Scaled(localScale) : localScale;
}

void SceneNode::SetPosition(Vector3 position) {
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void SceneNode::SetRotation(Quaternion rotation) {
    SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

const Affine& SceneNode::LocalToWorld() const {
    // Refreshing a node refreshes its parents too, so a current node never has a stale parent.
    // `InvalidateWorldTransform` relies on this when it stops early.
    if (std::exchange(isWorldStale, false)) {
        const Affine local = Affine::From(localPosition, localRotation, localScale);
        localToWorld = parent ? parent->LocalToWorld() * local : local;
    }
    return localToWorld;
}

Affine SceneNode::WorldToLocal() const {
    const Affine inverse = Affine::InverseOf(localPosition, localRotation, localScale);
    return parent ? inverse * parent->WorldToLocal() : inverse;
}

void SceneNode::MarkMoved() {
    InvalidateWorldTransform();
    InvalidatePicture();
    // Only this node's components are told, not those beneath it. The index stays usable if
    // `OnMoved` adds a component.
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->OnMoved();
}

void SceneNode::InvalidateWorldTransform() {
    // If this node is already marked as stale, everything beneath it is marked, too.
    if (std::exchange(isWorldStale, true))
        return;
    for (const Ref<SceneNode>& child : children)
        child->InvalidateWorldTransform();
}

} // namespace Engine
