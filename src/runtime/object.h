#pragma once

#include "runtime/error.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>

namespace Engine {

class Object;

namespace Detail {

/// The counts of one object. It outlives the object for as long as anything points at it.
class Lifeline {
public:
    explicit Lifeline(Object* object) : object(object) {}

    /// Null once the object's memory is gone.
    Object* Target() const { return object.load(std::memory_order_relaxed); }
    bool IsExpired() const { return expired.load(std::memory_order_relaxed); }

    void Retain() { strong.fetch_add(1, std::memory_order_relaxed); }
    bool TryRetain();
    void Release() {
        if (strong.fetch_sub(1, std::memory_order_acq_rel) == 1)
            OnLastRelease();
    }

    void RetainWeak() { weak.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseWeak() {
        if (weak.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete this;
    }

private:
    friend class Engine::Object;
    friend struct Construction;

    void OnLastRelease();

    std::atomic<Object*> object;
    /// Starts with the creator's count: `New` hands it to a `Ref`, a by-value object keeps it.
    std::atomic<int32_t> strong = 1;
    /// All strong references together hold one.
    std::atomic<int32_t> weak = 1;
    std::atomic<bool> expired = false;
    bool madeByNew = false;
};

/// Keeps an object alive for the length of a call without touching its counts: should its last
/// reference go meanwhile, the guard takes that reference over.
class CallGuard {
public:
    explicit CallGuard(Lifeline* guarded = nullptr) : guarded(guarded), outer(innermost) { innermost = this; }
    CallGuard(const CallGuard&) = delete;
    CallGuard& operator=(const CallGuard&) = delete;
    ~CallGuard() {
        Guard(nullptr);
        innermost = outer;
    }

    /// Lets go of the present object and guards another.
    void Guard(Lifeline* next) {
        Lifeline* previous = guarded;
        guarded = next;
        if (adopted) [[unlikely]] {
            adopted = false;
            previous->Release();
        }
    }

private:
    friend class Lifeline;

    static inline constinit thread_local CallGuard* innermost = nullptr;

    Lifeline* guarded;
    CallGuard* outer;
    bool adopted = false;
};

struct Construction {
    static void MarkMadeByNew(Object& object);
    static void RunSecondStep(Object& object);
};

} // namespace Detail

/// Base of everything with identity: whatever a `Ref` or `Handle` points at, or owns a `Callback`.
///
/// Make one with `New`. It may also be a plain member or local, in which case references to it
/// read as null once it is gone. Interfaces do not derive from it; their implementations do.
class Object {
public:
    Object();
    /// A copy is a new identity.
    Object(const Object&) : Object() {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object();

    /// The type's name unless overridden.
    virtual std::string ToString() const;

    /// Identity unless overridden. Containers and change detection use these two; `==` on
    /// references is always identity.
    virtual bool Equals(const Object& other) const { return this == &other; }
    virtual int32_t GetHashCode() const;

    /// How many objects exist, for finding leaks.
    static int64_t LiveCount();

    Detail::Lifeline* GetLifeline() const { return lifeline; }

protected:
    /// The second step of `New`, for a base that must call its subclass at creation.
    virtual void OnConstructed() {}

    /// From now on handles to this object read as null and its observers are dropped, although
    /// references still keep its memory. This is how engine objects are destroyed.
    void Expire() { lifeline->expired.store(true, std::memory_order_relaxed); }
    bool IsExpired() const { return lifeline->IsExpired(); }

private:
    friend struct Detail::Construction;

    Detail::Lifeline* lifeline;
};

/// Base of the records of tables, which other threads read too. Only the `Draft` that `New` gives of one can be
/// written: every other reference only reads.
struct SharedRecord : Object {};

namespace Detail {

[[noreturn]] void ThrowNullReference(const std::type_info& pointerType);
[[noreturn]] void ThrowNotAnObject(const std::type_info& type);
[[noreturn]] void ThrowInvalidCast(const Object& object, const std::type_info& wanted);

/// Also reaches the object behind an interface.
template <class T>
Lifeline* LifelineOf(const T* pointer) {
    if (!pointer)
        return nullptr;
    if constexpr (std::is_base_of_v<Object, T>) {
        return static_cast<const Object*>(pointer)->GetLifeline();
    } else {
        const auto* object = dynamic_cast<const Object*>(pointer);
        if (!object)
            ThrowNotAnObject(typeid(*pointer));
        return object->GetLifeline();
    }
}

} // namespace Detail
} // namespace Engine
