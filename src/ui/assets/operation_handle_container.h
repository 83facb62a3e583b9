#pragma once

#include "ui/assets/operation_handle.h"

namespace Nuvo {

/// Several operations seen as one. `OnCompleted` means that all are done, whether or not they
/// succeeded, and may be raised more than once. Whoever waits for a container must hold it.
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

    /// Includes the operations of nested containers.
    int Count() const;
    /// A nested container counts only once all of it is done.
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
