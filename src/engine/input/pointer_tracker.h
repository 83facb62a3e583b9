#pragma once

#include "engine/input/pointer_event.h"

namespace Engine {

/// Follows one pointer, and notifies the nodes that it hovers over, presses and drags.
class PointerTracker {
public:
    void Follow(const Pointer& pointer);
    void HandOverDrag(Handle<SceneNode> node);

private:
    void Hover(const Handle<SceneNode>& node);
    void Press();
    void CountClick();
    void Move();
    bool IsDragDue() const;
    void Release(bool mayClick);

    PointerEvent event;
    /// The node under the pointer, followed by its ancestors in the scene tree.
    std::vector<Handle<SceneNode>> hoveredNodes;
    Handle<SceneNode> pressedNode;
    Handle<SceneNode> clickableNode;
    Handle<SceneNode> draggableNode;
    double pressTime = 0;
    uint64_t screenVersionAtLastHit = 0;
};

} // namespace Engine
