/*
 * Combines child operations by listening to their events and computing the state from the list of
 * children whenever it is asked for. No counters are stored, so the children may end in any order.
 * Both events of a child lead to the same check, which raises `onCompleted` if every child is
 * done.
 */
#include "ui/assets/operation_handle_container.h"

#include <algorithm>

namespace Nuvo {
namespace {

// A nested container counts as its own operations: one with three plain handles adds 3, and an
// empty one adds 0.
int CountOf(const Ref<IOperationHandle>& child) {
    const auto nested = child.As<OperationHandleContainer>();
    return nested ? nested->Count() : 1;
}

} // namespace

OperationHandleContainer::OperationHandleContainer(const std::vector<Ref<IOperationHandle>>& operations) {
    for (const Ref<IOperationHandle>& operation : operations)
        Add(operation);
}

void OperationHandleContainer::Add(Ref<IOperationHandle> child) {
    // Both subscriptions must come before `push_back`, which moves `child` away.
    child->OnCompleted().Add({this, &OperationHandleContainer::OnChildCompleted});
    child->OnUnavailable().Add({this, &OperationHandleContainer::OnChildUnavailable});
    children.push_back(std::move(child));
}

void OperationHandleContainer::Add(Ref<AssetOperation> started) {
    Add(New<OperationHandle>(std::move(started)));
}

// Without children, this and `IsDone` are true, although `Progress` is 0.
bool OperationHandleContainer::IsSuccess() const {
    return std::ranges::all_of(children, &IOperationHandle::IsSuccess);
}

bool OperationHandleContainer::IsDone() const {
    return std::ranges::all_of(children, &IOperationHandle::IsDone);
}

float OperationHandleContainer::Progress() const {
    float sum = 0;
    // Direct children weigh the same, however many operations they contain. One that is done and
    // one at 0.5 give 0.75.
    for (const Ref<IOperationHandle>& child : children)
        sum += child->IsDone() ? 1 : child->Progress();
    return children.empty() ? 0 : sum / static_cast<float>(children.size());
}

int OperationHandleContainer::Count() const {
    int count = 0;
    for (const Ref<IOperationHandle>& child : children)
        count += CountOf(child);
    return count;
}

int OperationHandleContainer::CompletedCount() const {
    int count = 0;
    for (const Ref<IOperationHandle>& child : children)
        count += child->IsDone() ? CountOf(child) : 0;
    return count;
}

void OperationHandleContainer::OnChildUnavailable(const Ref<IOperationHandle>& child) {
    // Listeners learn of the unavailable child before any completion that it causes.
    onUnavailable.InvokeAndLogErrors(child);
    TryToComplete();
}

void OperationHandleContainer::TryToComplete() {
    if (IsDone())
        onCompleted.InvokeAndLogErrors(this);
}

} // namespace Nuvo
