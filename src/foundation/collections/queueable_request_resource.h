#pragma once

#include "runtime/callback.h"

#include <deque>

namespace Nuvo {

/// A slot for a resource that may arrive later; requests made before then wait in order.
/// `T` is a `Ref` when the slot owns the resource, and otherwise a `Handle`.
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

    /// Without `force`, a resource that is already present stays.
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
