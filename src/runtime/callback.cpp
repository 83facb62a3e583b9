/*
 * Manages the lifetime of the body that copies of a callback share: the last copy deletes it, and
 * the body holds its owner only weakly until `Owner` asks for a strong reference.
 */
#include "runtime/callback.h"

#include "runtime/equality.h"

namespace Engine {
namespace Detail {

CallbackBody::CallbackBody(Lifeline* owner) : owner(owner) {
    if (owner)
        owner->RetainWeak();
}

CallbackBody::~CallbackBody() {
    // Set only for a stored lambda. A method's `target` is the object itself, which the body
    // doesn't own.
    if (deleteTarget)
        deleteTarget(target);
    if (owner)
        owner->ReleaseWeak();
}

void ThrowNullCallback() {
    throw NullReferenceError("Called a callback that is not set");
}

void ThrowOwnerGone() {
    throw NullReferenceError("Called a callback whose owner is gone");
}

} // namespace Detail

AnyCallback::~AnyCallback() {
    // `fetch_sub` returns the old count, so 1 means that this was the last copy.
    if (body && body->references.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete body;
}

Ref<Object> AnyCallback::Owner() const {
    Detail::Lifeline* ownerLifeline = body ? body->owner : nullptr;
    if (!ownerLifeline || !ownerLifeline->TryRetain())
        return nullptr;
    // Releases the reference from `TryRetain` only after the `Ref` was created. Otherwise, the owner could be deleted
    // in between.
    Ref<Object> owner = ownerLifeline->Target();
    ownerLifeline->Release();
    return owner;
}

bool AnyCallback::operator==(const AnyCallback& other) const {
    if (!body || !other.body)
        return body == other.body;
    return body->owner == other.body->owner && body->target == other.body->target &&
           body->functionBytes == other.body->functionBytes;
}

int32_t AnyCallback::GetHashCode() const {
    // Equal callbacks get equal hashes, because `operator==` compares both of these values too.
    return body ? CombineHashes(body->target, body->functionBytes[0]) : 0;
}

} // namespace Engine
