/*
 * Turns positions in a layer's stack into sorting orders, and places the input mask by the same
 * formula. Visibility and full-screen state depend only on a loaded top view.
 */
#include "ui/views/view_layer.h"

#include "ui/views/input_mask.h"

namespace Nuvo {

const ManagedView& ManagedView::Root() const {
    const ManagedView* root = this;
    for (int depth = 0; root->parent; ++depth) {
        // Allows 128 ancestors. A 129th, or a cycle of parents, throws instead of looping forever.
        if (depth == MAX_RECURSION_DEPTH)
            throw InvalidOperationError("Max view recursion exceeded, likely an infinite child view loop.");
        root = root->parent.Get();
    }
    return *root;
}

Ref<ManagedView> ViewLayer::LoadedTop() const {
    const Ref<ManagedView> top = Top();
    return top && top->IsLoaded() ? top : nullptr;
}

int ViewLayer::IndexOf(const ManagedView& view) const {
    const auto found = std::find(stack.begin(), stack.end(), &view);
    return found == stack.end() ? -1 : static_cast<int>(found - stack.begin());
}

bool ViewLayer::IsFullScreen() const {
    const Ref<ManagedView> top = LoadedTop();
    return top && top->controller->IsFullScreen().value_or(config->defaultIsFullScreen);
}

void ViewLayer::SetVisible(bool visible) {
    if (const Ref<ManagedView> top = LoadedTop())
        top->controller->SetVisible(visible);
}

void ViewLayer::UpdateSortingOrders() {
    for (int index = 0; index < std::ssize(stack); ++index) {
        // A loading view is skipped but still takes up an index, so its order stays free.
        if (stack[index]->IsLoaded())
            stack[index]->controller->SetSortingOrder(SortingOrderAt(index));
    }
    UpdateInputMask();
}

void ViewLayer::UpdateInputMask() {
    const int count = static_cast<int>(stack.size());
    // Counts loading views too. With a layer order of 100, an interval of 10 and two views, the
    // top gets 111 and the mask 110.
    if (container && container->GetInputMask())
        container->GetInputMask()->MaskInput(count > 0, count > 0 ? SortingOrderAt(count - 1) - 1 : 0);
}

} // namespace Nuvo
