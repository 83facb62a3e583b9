#pragma once

#include "runtime/callback.h"

#include <deque>

namespace Nuvo {

/// Holds a resource that may become available later. Until then, requests for it wait. They are then fulfilled in the
/// order in which they were made. `T` is a `Ref` if this object owns the resource, and otherwise a `Handle`.
template <class T>
class QueueableRequestResource {
public:
    using Request = Callback<void(T)>;

    void RequestResource(Request callback) {
        if (resource)
            callback(resource);
        else
            requests.push_back(std::move(callback));
    }

    /// Sets the resource and fulfils all waiting requests. If there already is a resource, does nothing unless `force`
    /// is true.
    void SupplyResource(T supplied, bool force = false) {
        if (resource && !force)
            return;
        resource = supplied;
        while (!requests.empty()) {
            const Request request = std::move(requests.front());
            requests.pop_front();
            request(supplied);
        }
    }

    void ClearResource() { resource = nullptr; }

private:
    T resource;
    std::deque<Request> requests;
};

} // namespace Nuvo
