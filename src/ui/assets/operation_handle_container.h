#pragma once

#include "ui/assets/operation_handle.h"

namespace Nuvo {

/// Combines several operations into one. `OnCompleted` is raised when all of them have ended, even if some have failed.
/// It may be raised more than once. The operations don't keep the container alive, so hold a `Ref` to it while you
/// wait.
class OperationHandleContainer : public Object, public IOperationHandle {
public:
    OperationHandleContainer() = default;
    explicit OperationHandleContainer(const std::vector<Ref<IOperationHandle>>& operations);

    void Add(Ref<IOperationHandle> child);
    void Add(Ref<AssetOperation> started);

    OperationEvent& OnCompleted() final { return onCompleted; }
    OperationEvent& OnUnavailable() final { return onUnavailable; }
    bool IsSuccess() const override;
    bool IsDone() const override;
    float Progress() const override;

    /// The number of operations, including those in nested containers.
    int Count() const;
    /// The number of operations that have ended. Those of a nested container are added only when all of them have
    /// ended.
    int CompletedCount() const;

private:
    void OnChildCompleted(const Ref<IOperationHandle>&) { TryToComplete(); }
    void OnChildUnavailable(const Ref<IOperationHandle>& child);
    void TryToComplete();

    OperationEvent onCompleted;
    OperationEvent onUnavailable;
    std::vector<Ref<IOperationHandle>> children;
};

} // namespace Nuvo
