#pragma once

#include "ui/assets/operation_handle_container.h"

namespace Nuvo {

/// What an operation also offers when it finds out how many bytes it will download.
class ISizeOperationHandle {
public:
    virtual ~ISizeOperationHandle() = default;

    virtual Event<int64_t>& OnSizeDetermined() = 0;
    virtual int64_t Size() const = 0;
    virtual bool IsSizeDetermined() const = 0;
};

/// Asks for the download size, then starts the real request. Without one to start it is a pure size
/// query, which is never done.
class SizeOperationHandle : public OperationHandle, public ISizeOperationHandle {
public:
    explicit SizeOperationHandle(Ref<AssetOperation> sizeHandle, Acquire acquireOperation = nullptr)
        : OperationHandle(std::move(acquireOperation)), sizeHandle(std::move(sizeHandle)) {}

    Event<int64_t>& OnSizeDetermined() final { return onSizeDetermined; }
    int64_t Size() const override { return sizeHandle->Result().AsOr<int64_t>(); }
    bool IsSizeDetermined() const override { return sizeHandle->IsDone(); }

    /// The real request; null until the size is known.
    const Ref<AssetOperation>& ContentHandle() const { return Operation(); }

protected:
    void OnConstructed() override;

private:
    void OnSizeDownloaded();

    Event<int64_t> onSizeDetermined;
    Ref<AssetOperation> sizeHandle;
};

/// Sized operations seen as one, with the sum of their sizes.
class SizeOperationHandleContainer : public OperationHandleContainer, public ISizeOperationHandle {
public:
    explicit SizeOperationHandleContainer(const std::vector<Ref<SizeOperationHandle>>& operations);

    void Add(const Ref<SizeOperationHandle>& child);

    /// May be raised more than once.
    Event<int64_t>& OnSizeDetermined() final { return onSizeDetermined; }
    int64_t Size() const override;
    bool IsSizeDetermined() const override;

private:
    void OnChildSizeDownloaded(int64_t);

    Event<int64_t> onSizeDetermined;
    std::vector<Ref<SizeOperationHandle>> sizeHandles;
};

} // namespace Nuvo
