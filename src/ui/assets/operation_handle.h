#pragma once

#include "engine/assets/addressables.h"
#include "runtime/event.h"

namespace Nuvo {

/// An operation on assets that other code can wait for. A listener that is added after the operation has ended isn't
/// called, so check `IsDone` before you add one.
class IOperationHandle {
public:
    using OperationEvent = Event<const Ref<IOperationHandle>&>;

    virtual ~IOperationHandle() = default;

    virtual OperationEvent& OnCompleted() = 0;
    /// Raised when the operation, or one that it contains, has failed and won't be repeated. Listeners receive the
    /// failed operation.
    virtual OperationEvent& OnUnavailable() = 0;

    virtual bool IsSuccess() const = 0;
    /// Whether the operation has ended, either with success or with a failure.
    virtual bool IsDone() const = 0;
    /// From 0 to 1.
    virtual float Progress() const = 0;
};

/// A request to the asset system. It raises `OnCompleted` when it has succeeded, or `OnUnavailable` when it has failed
/// and won't be repeated. It stays alive until then.
class OperationHandle : public Object, public IOperationHandle {
public:
    using Acquire = std::function<Ref<AssetOperation>()>;

    static constexpr int DEFAULT_MAX_DOWNLOAD_ATTEMPTS = 1;

    /// Creates a handle without a request. Call `SetHandle` to give it a request that has already been started.
    OperationHandle() = default;
    /// Calls `acquireOperation` to start the request. If the request fails, calls it again until `MaxDownloadAttempts`
    /// is reached.
    explicit OperationHandle(Acquire acquireOperation) : acquireOperation(std::move(acquireOperation)) {}
    /// Wraps a request that has already been started. It can't be repeated if it fails.
    explicit OperationHandle(Ref<AssetOperation> started) : operation(std::move(started)) {}

    OperationEvent& OnCompleted() final { return onCompleted; }
    OperationEvent& OnUnavailable() final { return onUnavailable; }
    bool IsSuccess() const override { return operation && operation->Succeeded(); }
    bool IsDone() const override { return operation && operation->IsDone(); }
    float Progress() const override { return operation ? operation->PercentComplete() : 0; }

    /// The latest request. Null before the first one.
    const Ref<AssetOperation>& Operation() const { return operation; }
    /// Sets the request for which this handle waits. Null is ignored.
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
