#pragma once

#include "engine/input/pointer_event.h"

// A component hears input by implementing these. An event bubbles from the node that was hit to the
// nearest one with an enabled handler of its kind, and goes to all such handlers there.

namespace Engine {

class IPressHandler {
public:
    virtual ~IPressHandler() = default;

    virtual void OnPointerDown(const PointerEvent& event) = 0;
    /// Wherever the pointer is by then. Also when another node's drag takes the press over.
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

class IClickHandler {
public:
    virtual ~IClickHandler() = default;

    /// Pressed and released over this node, after `OnPointerUp`.
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

/// Heard by every node from the one under the pointer up to its root.
class IHoverHandler {
public:
    virtual ~IHoverHandler() = default;

    virtual void OnPointerEnter(const PointerEvent& event) = 0;
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;

    /// Whether a pointer must travel a little first, so that an unsteady tap is still a tap.
    virtual bool UsesDragThreshold() const { return true; }

    /// On the press that might become a drag.
    virtual void OnPotentialDrag(const PointerEvent&) {}
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& event) = 0;
    virtual void OnEndDrag(const PointerEvent&) {}
};

class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;

    virtual void OnScroll(const PointerEvent& event) = 0;
};

/// Heard by the selected node alone.
class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;

    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
    /// The enter key, unless something covers the node.
    virtual void OnSubmit() {}
    /// The back key. Returning true keeps it from the rest of the game.
    virtual bool OnCancel() { return false; }
};

} // namespace Engine
