#pragma once

#include "ui/assets/operation_handle_container.h"

namespace Nuvo {

/// Interface of the operations that also determine how many bytes they will download.
class ISizeOperationHandle {
public:
    virtual ~ISizeOperationHandle() = default;

    virtual Event<int64_t>& OnSizeDetermined() = 0;
    virtual int64_t Size() const = 0;
    virtual bool IsSizeDetermined() const = 0;
};

/// Determines the size of a download first, and then starts the download with `acquireOperation`. If this callback is
/// null, `IsDone` never returns true.
class SizeOperationHandle : public OperationHandle, public ISizeOperationHandle {
public:
    explicit SizeOperationHandle(Ref<AssetOperation> sizeHandle, Acquire acquireOperation = nullptr)
        : OperationHandle(std::move(acquireOperation)), sizeHandle(std::move(sizeHandle)) {}

    Event<int64_t>& OnSizeDetermined() final { return onSizeDetermined; }
    int64_t Size() const override { return sizeHandle->Result().AsOrDefault<int64_t>(); }
    bool IsSizeDetermined() const override { return sizeHandle->IsDone(); }

    /// The request that loads the assets. Null until the size of the download is known.
    const Ref<AssetOperation>& ContentHandle() const { return Operation(); }

protected:
    void OnConstructed() override;

private:
    void OnSizeDownloaded();

    Event<int64_t> onSizeDetermined;
    Ref<AssetOperation> sizeHandle;
};

/// Combines several `SizeOperationHandle`s into one operation. Its size is the sum of their sizes.
class SizeOperationHandleContainer : public OperationHandleContainer, public ISizeOperationHandle {
public:
    explicit SizeOperationHandleContainer(const std::vector<Ref<SizeOperationHandle>>& operations);

    void Add(const Ref<SizeOperationHandle>& child);

    /// Raised when the sizes of all operations are known. It may be raised more than once.
    Event<int64_t>& OnSizeDetermined() final { return onSizeDetermined; }
    int64_t Size() const override;
    bool IsSizeDetermined() const override;

private:
    void OnChildSizeDownloaded(int64_t);

    Event<int64_t> onSizeDetermined;
    std::vector<Ref<SizeOperationHandle>> sizeHandles;
};

} // namespace Nuvo
