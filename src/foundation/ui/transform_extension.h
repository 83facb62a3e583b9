#pragma once

#include "engine/scene/scene_node.h"

namespace Nuvo {

class TransformExtension {
public:
    /// As in "Canvas>Panel>Button".
    static std::string GetTransformPath(const SceneNode& node) { return node.Path(">"); }

    static void SetToIndentity(SceneNode& node);
    /// Keeps the local position, and the rotation and scale in the world.
    static void SetParentKeepLocalTransform(SceneNode& node, const Handle<SceneNode>& parent);
    static void SnapTo(SceneNode& node, const Handle<SceneNode>& parent, const SceneNode& destination);
    /// Copies the local position, rotation and scale.
    static void ChangeLocalPosition(SceneNode& node, const SceneNode& destination);

    static void RecursiveSetLayer(SceneNode& node, std::string_view layerName);
    static void RecursiveSetLayer(SceneNode& node, int layer);

    /// Null when there is no child at that index.
    template <class T>
    static Handle<T> GetComponentInChild(const SceneNode& node, int index) {
        return index >= 0 && index < node.ChildCount() ? node.Child(index).GetComponent<T>() : nullptr;
    }
};

} // namespace Nuvo
