#include "engine/layout/layout_rebuilder.h"

#include "engine/canvas/rect_transform.h"
#include "engine/frame/frame_loop.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

/// The maximum number of layout passes in one call of `RebuildMarked`. If layouts still resize each other after that,
/// they continue in the next frame.
constexpr int maxPasses = 16;

std::vector<Handle<RectTransform>> queue;

/// The number of layouts that are running. It is more than 1 if a layout has started another one.
int runningLayouts = 0;
/// Whether a layout controller is setting the sizes of rectangles. Rectangles that are marked for a layout meanwhile
/// don't need a second one, because the running layout still reaches them.
bool isArranging = false;
/// Rectangles that were marked during a layout, and that this layout may already have passed. They are marked again
/// when it has ended.
std::vector<Handle<RectTransform>> markedDuringLayout;

/// Sets a variable to a value, and restores the former value at the end of the scope.
template <class T>
class ScopedValue {
public:
    ScopedValue(T& variable, T value) : variable(variable), former(std::exchange(variable, value)) {}
    ~ScopedValue() { variable = former; }
    ScopedValue(const ScopedValue&) = delete;

private:
    T& variable;
    T former;
};

bool HasGroup(const RectTransform& rect) {
    return std::ranges::any_of(rect.ComponentsByRole().layoutGroups, [](const auto& group) { return group.IsLive(); });
}

int DepthOf(const RectTransform* rect) {
    return rect ? 1 + DepthOf(rect->ParentRect()) : 0;
}

/// Runs all active layout controllers of the node in one of the lists of `NodeRoles`. `list` is a pointer to this
/// member, such as `&NodeRoles::layoutGroups`.
template <class T>
void ArrangeAll(RectTransform& rect, std::vector<Role<T>> NodeRoles::* list, int axis) {
    const ScopedValue arranging(isArranging, true);
    // The loop uses an index and copies each entry, so that it stays valid if a controller adds or removes components.
    for (size_t i = 0; !rect.IsDestroyed() && i < (rect.ComponentsByRole().*list).size(); ++i) {
        if (const Role<T> controller = (rect.ComponentsByRole().*list)[i]; controller.IsLive())
            RunAndLogErrors(controller.component, [&] { controller.interface->Arrange(axis); });
    }
}

/// Calls `action` for each active child with a rectangle if the node has an active layout group.
template <class Action>
void ForEachChildOfLayoutGroup(RectTransform& rect, Action action) {
    if (rect.IsDestroyed() || !HasGroup(rect))
        return;
    const std::vector<Ref<SceneNode>>& children = rect.Node().Children();
    // The loop uses an index, so that it stays valid if `action` adds or removes children.
    for (size_t i = 0; i < children.size(); ++i) {
        if (RectTransform* child = RectTransform::Of(*children[i]); child && children[i]->IsActiveInHierarchy())
            action(*child);
    }
}

/// Selects one size of a node, such as the preferred width, from those that its layout elements ask for.
struct SizeOfHighestPriority {
    void Offer(float size, int offeredPriority) {
        if (size < 0 || offeredPriority < priority)
            return;
        value = offeredPriority > priority ? size : std::max(value, size);
        priority = offeredPriority;
    }

    float value = 0;
    int priority = INT32_MIN;
};

} // namespace

void LayoutRebuilder::MarkForRebuild(RectTransform& rect) {
    [[maybe_unused]] static const bool isInstalled = [] {
        FrameLoop::On(FramePhase::Layout).Add(&RebuildMarked);
        return true;
    }();
    if (rect.IsDestroyed())
        return;
    // While a layout runs listeners, `isArranging` is false. The layout may already have passed this rectangle, so it
    // is also marked again afterwards.
    const bool isCalledByListener = runningLayouts > 0 && !isArranging;
    if (isCalledByListener)
        markedDuringLayout.emplace_back(&rect);
    Mark(rect);
}

void LayoutRebuilder::Mark(RectTransform& rect) {
    // Goes up the tree as long as the parent has an active layout group. The layout of the outermost of these groups
    // includes the others.
    RectTransform* root = &rect;
    root->layout.Invalidate();
    for (RectTransform* parent = root->ParentRect(); parent && HasGroup(*parent); parent = root->ParentRect()) {
        root = parent;
        root->layout.Invalidate();
    }
    const bool controlsAnything =
        !root->ComponentsByRole().layoutGroups.empty() || !root->ComponentsByRole().layoutFitters.empty();
    if (controlsAnything && root->Node().IsActiveInHierarchy() && !root->layout.isQueued) {
        root->layout.isQueued = true;
        queue.emplace_back(root);
    }
}

void LayoutRebuilder::ForceRebuild(RectTransform& rect) {
    MarkSubtree(rect);
    Rebuild(rect);
    RebuildMarked();
}

void LayoutRebuilder::MarkSubtree(RectTransform& rect) {
    MarkForRebuild(rect);
    for (const Ref<SceneNode>& child : rect.Node().Children()) {
        if (RectTransform* childRect = RectTransform::Of(*child); childRect && child->IsActiveSelf())
            MarkSubtree(*childRect);
    }
}

void LayoutRebuilder::RebuildMarked() {
    for (int pass = 0; pass < maxPasses && !queue.empty(); ++pass) {
        std::vector<Handle<RectTransform>> roots = std::exchange(queue, {});
        SortBy(roots, [](const Handle<RectTransform>& root) { return DepthOf(root.Get()); });
        for (const Ref<RectTransform> root : roots) {
            if (!root)
                continue;
            // `isQueued` is reset only after the layout. Otherwise, the sizes that the layout sets would queue the
            // rectangle again.
            if (root->layout.isDirty && root->Node().IsActiveInHierarchy())
                RunAndLogErrors(root.Get(), [&] { Rebuild(*root); });
            root->layout.isQueued = false;
        }
        // Marks the rectangles again that listeners have marked during a layout, which may already have passed them.
        // Within a running layout, this waits until that layout has ended.
        if (runningLayouts > 0)
            continue;
        for (const Handle<RectTransform>& marked : std::exchange(markedDuringLayout, {})) {
            if (marked)
                Mark(*marked);
        }
    }
}

void LayoutRebuilder::RunListeners(const std::function<void()>& listeners) {
    const ScopedValue arranging(isArranging, false);
    listeners();
}

void LayoutRebuilder::Rebuild(RectTransform& root) {
    const ScopedValue running(runningLayouts, runningLayouts + 1);
    for (const int axis : {0, 1}) {
        FitBottomUp(root, axis);
        ArrangeTopDown(root, axis);
    }
}

void LayoutRebuilder::FitBottomUp(RectTransform& rect, int axis) {
    if (!rect.layout.isDirty)
        return;
    ForEachChildOfLayoutGroup(rect, [axis](RectTransform& child) { FitBottomUp(child, axis); });
    // Run the components that resize their own rectangle before the parent is measured. The parent's layout group may
    // use the current sizes of its children.
    ArrangeAll(rect, &NodeRoles::layoutFitters, axis);
}

void LayoutRebuilder::ArrangeTopDown(RectTransform& rect, int axis) {
    if (!rect.layout.isDirty)
        return;
    const Ref<RectTransform> keptAlive = &rect;
    // The parent may have changed the size since `FitBottomUp`.
    ArrangeAll(rect, &NodeRoles::layoutFitters, axis);
    ArrangeAll(rect, &NodeRoles::layoutGroups, axis);
    ForEachChildOfLayoutGroup(rect, [axis](RectTransform& child) { ArrangeTopDown(child, axis); });
    // The height is arranged after the width, so the layout is complete now.
    if (axis == 1)
        rect.layout.isDirty = false;
}

LayoutSizes LayoutRebuilder::SizesOf(RectTransform& rect, int axis) {
    SizeOfHighestPriority min, preferred, flexible;
    // The loop uses an index and copies each entry, so that it stays valid if `Measure` adds components.
    for (size_t i = 0; i < rect.ComponentsByRole().layoutElements.size(); ++i) {
        const Role<ILayoutElement> element = rect.ComponentsByRole().layoutElements[i];
        if (!element.component->IsEnabled())
            continue;
        const LayoutSizes sizes = element.interface->Measure(axis);
        const int priority = element.interface->LayoutPriority();
        min.Offer(sizes.min, priority);
        preferred.Offer(sizes.preferred, priority);
        flexible.Offer(sizes.flexible, priority);
    }
    return {min.value, std::max(min.value, preferred.value), flexible.value};
}

LayoutSizes LayoutRebuilder::CachedSizesOf(RectTransform& rect, int axis) {
    std::optional<LayoutSizes>& sizes = rect.layout.sizes[axis];
    if (!sizes)
        sizes = SizesOf(rect, axis);
    return *sizes;
}

bool LayoutRebuilder::TakesPart(RectTransform& rect) {
    return rect.Node().IsActiveSelf() &&
           std::ranges::none_of(rect.ComponentsByRole().layoutIgnorers, [](const auto& ignorer) {
               return ignorer.component->IsEnabled() && ignorer.interface->IgnoresLayout();
           });
}

} // namespace Engine
