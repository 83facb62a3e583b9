#pragma once

#include "engine/input/pointer_event.h"

// Components implement these interfaces to receive input. Unless the interface says otherwise, an event goes to the
// node that was hit, or to the nearest node above it in the scene tree that has an enabled handler for this event.

namespace Engine {

class IPressHandler {
public:
    virtual ~IPressHandler() = default;

    virtual void OnPointerDown(const PointerEvent& event) = 0;
    /// Runs when the press ends, even if the pointer is no longer over this node. Also runs when the press becomes a
    /// drag of another node.
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

class IClickHandler {
public:
    virtual ~IClickHandler() = default;

    /// Runs after `OnPointerUp`, if the pointer was pressed and released over this node. Doesn't run if the press has
    /// become a drag of another node, or if the `TapGuard` rejects the tap.
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

/// Receives an event when a pointer enters or leaves the node. These events go to the node under the pointer and to all
/// its ancestors in the scene tree.
class IHoverHandler {
public:
    virtual ~IHoverHandler() = default;

    virtual void OnPointerEnter(const PointerEvent& event) = 0;
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;

    /// Whether a drag begins only after the pointer has moved a little. If this is false, even the slightest movement
    /// during a tap begins a drag.
    virtual bool UsesDragThreshold() const { return true; }

    /// Runs at each press, because it can become a drag.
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

/// Receives the events of the selected node. No other node receives them.
class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;

    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
    /// Runs when the player presses the enter key, unless something is in front of the node.
    virtual void OnSubmit() {}
    /// Runs when the player presses the back key. Returns true if the handler has used the key.
    /// `EventSystem::WasBackPressed` then returns false.
    virtual bool OnCancel() { return false; }
};

} // namespace Engine
