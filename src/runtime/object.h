#pragma once

#include "runtime/error.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>

namespace Engine {

class Object;

namespace Detail {

/// The reference counts of one object. They are kept for as long as the object or any reference to it exists, even a
/// weak one.
class Lifeline {
public:
    explicit Lifeline(Object* object) : object(object) {}

    /// Returns the object, or null after its destructor has run.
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
    /// The number of strong references. It begins at 1, because the constructor creates the first one. `New` returns
    /// this reference as a `Ref`. If the object was not created by `New`, its destructor releases this reference.
    std::atomic<int32_t> strong = 1;
    /// The number of weak references. All strong references together count as one weak reference.
    std::atomic<int32_t> weak = 1;
    std::atomic<bool> expired = false;
    bool madeByNew = false;
};

/// Keeps an object alive during a call. This normally changes no reference count, and so costs little. But if the same
/// thread releases the last reference to the object during the call, the guard takes over this reference, and releases
/// it after the call.
class CallGuard {
public:
    explicit CallGuard(Lifeline* guarded = nullptr) : guarded(guarded), outer(innermost) { innermost = this; }
    CallGuard(const CallGuard&) = delete;
    CallGuard& operator=(const CallGuard&) = delete;
    ~CallGuard() {
        Guard(nullptr);
        innermost = outer;
    }

    /// From now on, keeps `next` alive instead of the object that was guarded before.
    void Guard(Lifeline* next) {
        Lifeline* previous = guarded;
        guarded = next;
        if (ownsReference) [[unlikely]] {
            ownsReference = false;
            previous->Release();
        }
    }

private:
    friend class Lifeline;

    static inline constinit thread_local CallGuard* innermost = nullptr;

    Lifeline* guarded;
    CallGuard* outer;
    bool ownsReference = false;
};

struct Construction {
    static void MarkMadeByNew(Object& object);
    static void RunSecondStep(Object& object);
};

} // namespace Detail

/// The base class of everything that a `Ref` or `Handle` can point to, or that can own a `Callback`.
///
/// Create objects with `New`. An object may also be a member or a local variable. Then references to it read as null
/// after its destructor has run. Interfaces do not derive from `Object`, but the classes that implement them do.
class Object {
public:
    Object();
    /// A copy is a separate object. References to the original still refer only to the original.
    Object(const Object&) : Object() {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object();

    /// Returns the name of the object's type, unless a subclass overrides it.
    virtual std::string ToString() const;

    /// Returns true only for the same object, unless a subclass overrides it. Containers and observables compare
    /// objects with this function and `GetHashCode`. In contrast, `==` on two references only checks whether they refer
    /// to the same object.
    virtual bool Equals(const Object& other) const { return this == &other; }
    virtual int32_t GetHashCode() const;

    /// Returns how many objects exist. This helps to find memory leaks.
    static int64_t LiveCount();

    Detail::Lifeline* GetLifeline() const { return lifeline; }

protected:
    /// `New` calls this after the constructor. Here, a base class can call virtual functions of its subclass, which it
    /// cannot do in its constructor.
    virtual void OnConstructed() {}

    /// Marks this object as destroyed. From now on, handles to the object read as null, and a `Callback` that it owns
    /// does nothing. The object's memory remains for as long as references keep it.
    void Expire() { lifeline->expired.store(true, std::memory_order_relaxed); }
    bool IsExpired() const { return lifeline->IsExpired(); }

private:
    friend struct Detail::Construction;

    Detail::Lifeline* lifeline;
};

/// The base class of the records in tables, which several threads may read. Only the `Draft` that `New` returns can
/// change such a record. All other references can only read it.
struct SharedRecord : Object {};

namespace Detail {

[[noreturn]] void ThrowNullReference(const std::type_info& pointerType);
[[noreturn]] void ThrowNotAnObject(const std::type_info& type);
[[noreturn]] void ThrowInvalidCast(const Object& object, const std::type_info& wanted);

/// Returns the reference counts of an object. `T` may also be an interface that the object implements.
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
