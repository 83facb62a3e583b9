#pragma once

#include "engine/assets/addressables.h"
#include "runtime/event.h"

namespace Nuvo {

/// Asset work of any kind that a screen can wait for. Nothing is raised for a listener that comes
/// late, so read `IsDone` after subscribing.
class IOperationHandle {
public:
    using OperationEvent = Event<const Ref<IOperationHandle>&>;

    virtual ~IOperationHandle() = default;

    virtual OperationEvent& OnCompleted() = 0;
    /// Raised with the operation that failed for good.
    virtual OperationEvent& OnUnavailable() = 0;

    virtual bool IsSuccess() const = 0;
    /// Also after a failure.
    virtual bool IsDone() const = 0;
    /// From 0 to 1.
    virtual float Progress() const = 0;
};

/// One request to the asset system, which is tried again while attempts remain. It ends with
/// `OnCompleted` or with `OnUnavailable`, and stays alive until then.
class OperationHandle : public Object, public IOperationHandle {
public:
    using Acquire = std::function<Ref<AssetOperation>()>;

    static constexpr int DEFAULT_MAX_DOWNLOAD_ATTEMPTS = 1;

    /// Waits for `SetHandle`.
    OperationHandle() = default;
    /// Makes the first attempt at once.
    explicit OperationHandle(Acquire acquireOperation) : acquireOperation(std::move(acquireOperation)) {}
    /// Around a request that was started already, and so cannot be repeated.
    explicit OperationHandle(Ref<AssetOperation> started) : operation(std::move(started)) {}

    OperationEvent& OnCompleted() final { return onCompleted; }
    OperationEvent& OnUnavailable() final { return onUnavailable; }
    bool IsSuccess() const override { return operation && operation->Succeeded(); }
    bool IsDone() const override { return operation && operation->IsDone(); }
    float Progress() const override { return operation ? operation->PercentComplete() : 0; }

    /// The present attempt; null before the first.
    const Ref<AssetOperation>& Operation() const { return operation; }
    /// Null changes nothing.
    void SetHandle(Ref<AssetOperation> value);

    template <class T>
    Handle<T> Result() const {
        return operation ? operation->ResultAs<T>() : nullptr;
    }

    int DownloadAttempts() const { return downloadAttempts; }
    int MaxDownloadAttempts() const { return maxDownloadAttempts; }
    void SetMaxDownloadAttempts(int value) { maxDownloadAttempts = value; }

protected:
    void OnConstructed() override;
    void StartDownload();

private:
    void OnOperationCompleted();
    void ReportUnavailable();

    OperationEvent onCompleted;
    OperationEvent onUnavailable;
    Acquire acquireOperation;
    Ref<AssetOperation> operation;
    int downloadAttempts = 0;
    int maxDownloadAttempts = DEFAULT_MAX_DOWNLOAD_ATTEMPTS;
};

} // namespace Nuvo
