#include "runtime/object.h"

#include <bit>
#include <limits>

namespace Engine {
namespace {

/// The reference count of an object that is being deleted. It is so low that the count cannot reach 0 again when the
/// destructor creates and releases references to the object.
constexpr int32_t dyingCount = std::numeric_limits<int32_t>::min() / 2;

std::atomic<int64_t> liveObjects = 0;

} // namespace

Object::Object() : lifeline(new Detail::Lifeline(this)) {
    liveObjects.fetch_add(1, std::memory_order_relaxed);
}

Object::~Object() {
    liveObjects.fetch_sub(1, std::memory_order_relaxed);
    Expire();
    lifeline->object.store(nullptr, std::memory_order_relaxed);
    if (!lifeline->madeByNew)
        lifeline->Release();
}

std::string Object::ToString() const {
    return TypeName(typeid(*this));
}

int32_t Object::GetHashCode() const {
    return static_cast<int32_t>((std::bit_cast<uintptr_t>(this) >> 4) & 0x7FFFFFFF);
}

int64_t Object::LiveCount() {
    return liveObjects.load(std::memory_order_relaxed);
}

namespace Detail {

bool Lifeline::TryRetain() {
    int32_t count = strong.load(std::memory_order_relaxed);
    while (count > 0) {
        if (strong.compare_exchange_weak(count, count + 1, std::memory_order_acquire))
            return true;
    }
    return false;
}

void Lifeline::OnLastRelease() {
    for (CallGuard* guard = CallGuard::innermost; guard; guard = guard->outer) {
        if (guard->guarded == this) {
            // This thread is still using the object. So the guard takes over the reference, and releases it later.
            guard->ownsReference = true;
            Retain();
            return;
        }
    }
    // The destructor may retain and release the object. This must not delete it a second time.
    strong.store(dyingCount, std::memory_order_relaxed);
    expired.store(true, std::memory_order_relaxed);
    delete Target();
    ReleaseWeak();
}

void Construction::MarkMadeByNew(Object& object) {
    object.lifeline->madeByNew = true;
}

void Construction::RunSecondStep(Object& object) {
    object.OnConstructed();
}

void ThrowNullReference(const std::type_info& pointerType) {
    std::string name = TypeName(pointerType);
    name.pop_back();
    throw NullReferenceError("Used a null reference to " + name);
}

void ThrowNotAnObject(const std::type_info& type) {
    throw InvalidCastError(TypeName(type) + " does not derive from Object");
}

void ThrowInvalidCast(const Object& object, const std::type_info& wanted) {
    throw InvalidCastError("Cannot cast " + TypeName(typeid(object)) + " to " + TypeName(wanted));
}

} // namespace Detail
} // namespace Engine
