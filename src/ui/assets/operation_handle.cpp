#include "ui/assets/operation_handle.h"

namespace Nuvo {

void OperationHandle::OnConstructed() {
    if (acquireOperation)
        StartDownload();
    else
        SetHandle(operation);
}

void OperationHandle::SetHandle(Ref<AssetOperation> value) {
    if (!value)
        return;
    operation = value;
    value->Then({this, &OperationHandle::OnOperationCompleted});
}

void OperationHandle::StartDownload() {
    if (++downloadAttempts > maxDownloadAttempts)
        ReportUnavailable();
    else if (const Acquire acquire = acquireOperation)
        SetHandle(acquire());
}

void OperationHandle::OnOperationCompleted() {
    if (IsSuccess()) {
        // The callback `acquireOperation` may keep an object alive that owns this handle. Clearing the callback breaks
        // this cycle.
        acquireOperation = nullptr;
        onCompleted.InvokeAndLogErrors(this);
    } else if (acquireOperation) {
        // The operation has failed. This tries again, unless it was the last attempt. An operation that was started
        // elsewhere can't be repeated.
        StartDownload();
    } else {
        ReportUnavailable();
    }
}

void OperationHandle::ReportUnavailable() {
    acquireOperation = nullptr;
    onUnavailable.InvokeAndLogErrors(this);
}

} // namespace Nuvo
