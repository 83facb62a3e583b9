#pragma once

#include "runtime/namespaces.h"

namespace Engine {

// In all layout code, axis 0 is the width and axis 1 the height. A layout sets the widths before it measures the
// heights.

/// The sizes that a layout element asks for along one axis. A negative number means that it doesn't ask for this size.
struct LayoutSizes {
    float min = -1;
    float preferred = -1;
    /// The element's share of the space that is left over. An element with 2 gets twice as much as a sibling with 1.
    float flexible = -1;

    bool operator==(const LayoutSizes&) const = default;
};

/// A component that asks for a size when its node is laid out. It must call `LayoutRebuilder::MarkForRebuild` when that
/// size changes.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;

    virtual LayoutSizes Measure(int axis) = 0;
    /// The priority of this element among all layout elements of its node. Each size comes from the element with the
    /// highest priority that asks for it. If several have this priority, the largest size counts.
    virtual int LayoutPriority() const { return 0; }
};

/// A component that changes rectangles during a layout: those of its node's children if it is an `ILayoutGroup`, and
/// otherwise its own.
class ILayoutController {
public:
    virtual ~ILayoutController() = default;

    virtual void Arrange(int axis) = 0;
};

/// A component that places the children of its node.
class ILayoutGroup : public ILayoutController {};

/// A component that can exclude its node from the layout of the parent node.
class ILayoutIgnorer {
public:
    virtual ~ILayoutIgnorer() = default;

    virtual bool IgnoresLayout() const = 0;
};

} // namespace Engine
