#pragma once

#include "engine/scene/scene_node.h"

namespace Nuvo {

class TransformExtension {
public:
    /// Returns the names of all nodes from the root down to this one, as in "Canvas>Panel>Button".
    static std::string GetTransformPath(const SceneNode& node) { return node.Path(">"); }

    static void SetToIndentity(SceneNode& node);
    /// Changes the parent. The local position stays the same, but rotation and scale stay the same in the world.
    static void SetParentKeepLocalTransform(SceneNode& node, const Handle<SceneNode>& parent);
    static void SnapTo(SceneNode& node, const Handle<SceneNode>& parent, const SceneNode& destination);
    /// Gives `node` the local position, rotation and scale of `destination`.
    static void ChangeLocalPosition(SceneNode& node, const SceneNode& destination);

    static void RecursiveSetLayer(SceneNode& node, std::string_view layerName);
    static void RecursiveSetLayer(SceneNode& node, int layer);

    /// Returns a component of the child at this index. Returns null if there is no such child, or if the child has no
    /// `T`.
    template <class T>
    static Handle<T> GetComponentInChild(const SceneNode& node, int index) {
        return index >= 0 && index < node.ChildCount() ? node.Child(index).GetComponent<T>() : nullptr;
    }
};

} // namespace Nuvo
