/*
 * Chains two requests: the end of the size request starts the download, and then the size is
 * reported. The container keeps its children in two lists, one here for the sizes and one in the
 * base class for completion.
 */
#include "ui/assets/size_operation_handle.h"

#include <algorithm>

namespace Nuvo {

void SizeOperationHandle::OnConstructed() {
    sizeHandle->Then({this, &SizeOperationHandle::OnSizeDownloaded});
}

void SizeOperationHandle::OnSizeDownloaded() {
    StartDownload();
    onSizeDetermined.InvokeAndLogErrors(Size());
}

SizeOperationHandleContainer::SizeOperationHandleContainer(const std::vector<Ref<SizeOperationHandle>>& operations) {
    for (const Ref<SizeOperationHandle>& operation : operations)
        Add(operation);
}

void SizeOperationHandleContainer::Add(const Ref<SizeOperationHandle>& child) {
    child->OnSizeDetermined().Add({this, &SizeOperationHandleContainer::OnChildSizeDownloaded});
    sizeHandles.push_back(child);
    // The qualified name is needed, because an unqualified call would pick this same method and
    // recurse without end.
    OperationHandleContainer::Add(child);
}

int64_t SizeOperationHandleContainer::Size() const {
    int64_t sum = 0;
    for (const Ref<SizeOperationHandle>& child : sizeHandles)
        sum += child->Size();
    return sum;
}

bool SizeOperationHandleContainer::IsSizeDetermined() const {
    return std::ranges::all_of(sizeHandles, &SizeOperationHandle::IsSizeDetermined);
}

void SizeOperationHandleContainer::OnChildSizeDownloaded(int64_t) {
    // Each child's event checks all children again, so the sum is reported only when no size is
    // missing.
    if (IsSizeDetermined())
        onSizeDetermined.InvokeAndLogErrors(Size());
}

} // namespace Nuvo
