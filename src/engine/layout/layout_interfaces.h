#pragma once

#include "runtime/namespaces.h"

namespace Engine {

// An axis is 0 for width and 1 for height. A layout settles all widths before it asks for a height.

/// What something asks for along one axis. A negative number asks for nothing.
struct LayoutSizes {
    float min = -1;
    float preferred = -1;
    /// Its share of the space that is left over.
    float flexible = -1;

    bool operator==(const LayoutSizes&) const = default;
};

/// A component that has a size to ask for. It calls `LayoutRebuilder::MarkForRebuild` when the answer changes.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;

    virtual LayoutSizes Measure(int axis) = 0;
    /// Among the elements of a node the highest priority decides, and among equals the greatest size.
    virtual int LayoutPriority() const { return 0; }
};

/// A component that sizes its own rectangle, unless it is an `ILayoutGroup`.
class ILayoutController {
public:
    virtual ~ILayoutController() = default;

    virtual void Arrange(int axis) = 0;
};

/// A component that places its children.
class ILayoutGroup : public ILayoutController {};

/// A component that can keep its node out of its parent's layout.
class ILayoutIgnorer {
public:
    virtual ~ILayoutIgnorer() = default;

    virtual bool IgnoresLayout() const = 0;
};

} // namespace Engine
