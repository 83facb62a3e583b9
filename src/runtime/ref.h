#pragma once

#include "runtime/object.h"

#include <concepts>
#include <cstddef>
#include <type_traits>
#include <utility>

namespace Engine {

template <class T>
class Ref;
template <class T>
class Handle;

namespace Detail {

/// Whether a pointer to `From` converts to a pointer to `To`. If both are the same type, this type may be incomplete.
template <class From, class To>
concept PointsTo = std::same_as<From, To> || std::convertible_to<From*, To*>;

/// The type that a reference to `T` gives access to. It is const for the records of tables.
template <class T>
using Reached = std::conditional_t<std::is_base_of_v<SharedRecord, T>, const T, T>;

/// The common base of `Ref` and `Handle`. To copy, test or destroy a reference, a forward declaration of `T` is enough.
template <class T, bool isWeak>
class Pointer {
public:
    Pointer() = default;
    Pointer(std::nullptr_t) {}
    Pointer(const Pointer& other) : Pointer(other.pointer, other.lifeline) {}
    Pointer(Pointer&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), lifeline(std::exchange(other.lifeline, nullptr)) {}

    template <PointsTo<T> U>
    Pointer(U* object) : Pointer(object, LifelineOf(object)) {}

    template <PointsTo<T> U, bool otherIsWeak>
    Pointer(const Pointer<U, otherIsWeak>& other) {
        if constexpr (otherIsWeak && !isWeak) {
            if (other && other.lifeline->TryRetain()) {
                pointer = other.pointer;
                lifeline = other.lifeline;
            }
        } else {
            *this = Pointer(other ? other.pointer : nullptr, other.lifeline);
        }
    }

    ~Pointer() {
        if (lifeline)
            isWeak ? lifeline->ReleaseWeak() : lifeline->Release();
    }

    Pointer& operator=(Pointer other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(lifeline, other.lifeline);
        return *this;
    }

    /// Returns the target or null. Do not store this pointer.
    auto* Get() const { return static_cast<Reached<T>*>(*this ? pointer : nullptr); }
    Object* GetObject() const { return *this ? lifeline->Target() : nullptr; }

    explicit operator bool() const {
        return pointer && (isWeak ? !lifeline->IsExpired() : lifeline->Target() != nullptr);
    }

    /// Throws `NullReferenceError` if the reference is null.
    auto* operator->() const {
        if (!*this) [[unlikely]]
            ThrowNullReference(typeid(T*));
        return static_cast<Reached<T>*>(pointer);
    }
    auto& operator*() const { return *operator->(); }

    template <class U>
    bool Is() const {
        return dynamic_cast<const U*>(GetObject()) != nullptr;
    }

    /// Returns an address that identifies the target. It stays the same after the target was destroyed.
    const void* Identity() const { return lifeline; }

    bool operator==(std::nullptr_t) const { return !*this; }

    template <class U, bool otherIsWeak>
    bool operator==(const Pointer<U, otherIsWeak>& other) const {
        return lifeline == other.lifeline;
    }

    template <class U>
    bool operator==(U* object) const {
        return object ? lifeline == LifelineOf(object) : !*this;
    }

protected:
    template <class, bool>
    friend class Pointer;

    Pointer(T* pointer, Lifeline* lifeline) : pointer(pointer), lifeline(lifeline) {
        if (lifeline)
            isWeak ? lifeline->RetainWeak() : lifeline->Retain();
    }

    T* pointer = nullptr;
    Lifeline* lifeline = nullptr;
};

} // namespace Detail

/// A strong reference. The target's memory is freed when its last strong reference is gone. Using a null reference
/// throws `NullReferenceError`.
template <class T>
class Ref : public Detail::Pointer<T, false> {
public:
    using Target = T;
    using Detail::Pointer<T, false>::Pointer;

    /// Returns the target as a `U`, or null if it is not a `U`.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(this->GetObject());
    }

    /// Returns the target as a `U`. Throws `InvalidCastError` if it is not a `U`. A null reference stays null.
    template <class U>
    Ref<U> Cast() const {
        Ref<U> result = As<U>();
        if (*this && !result)
            Detail::ThrowInvalidCast(*this->GetObject(), typeid(U));
        return result;
    }

private:
    template <class U, class... Args>
    friend auto New(Args&&... args);
};

/// A reference to a new `SharedRecord`, through which the record can still be changed. Other code receives the record
/// as a `Ref`, which can only read it.
template <class T>
class Draft : public Ref<T> {
public:
    Draft(std::nullptr_t) {}
    template <std::derived_from<T> U>
    Draft(const Draft<U>& other) : Ref<T>(other) {}

    T* operator->() const { return const_cast<T*>(Ref<T>::operator->()); }
    T& operator*() const { return *operator->(); }

    template <class U>
    Draft<U> As() const {
        return Draft<U>(Ref<T>::template As<U>());
    }

private:
    template <class>
    friend class Draft;

    explicit Draft(const Ref<T>& made) : Ref<T>(made) {}

    template <class U, class... Args>
    friend auto New(Args&&... args);
};

/// A weak reference. It does not keep its target alive, and reads as null once the target was destroyed. Use it for
/// parents, siblings and everything in a scene. Using a null handle throws `NullReferenceError`.
template <class T>
class Handle : public Detail::Pointer<T, true> {
public:
    using Target = T;
    using Detail::Pointer<T, true>::Pointer;

    /// Returns a strong reference to the target, or null if the target was destroyed.
    Ref<T> Lock() const { return *this; }

    /// Returns the target as a `U`, or null if it is not a `U`.
    template <class U>
    Handle<U> As() const {
        return dynamic_cast<U*>(this->GetObject());
    }
};

template <class T>
Ref(T*) -> Ref<T>;
template <class T>
Handle(T*) -> Handle<T>;

/// Creates a `T` and then calls its `OnConstructed`. Returns a `Ref`, or a `Draft` if `T` is a `SharedRecord`.
template <class T, class... Args>
auto New(Args&&... args) {
    Ref<T> result;
    result.pointer = new T(std::forward<Args>(args)...);
    result.lifeline = result.pointer->GetLifeline();
    Detail::Construction::MarkMadeByNew(*result.pointer);
    Detail::Construction::RunSecondStep(*result.pointer);
    if constexpr (std::is_base_of_v<SharedRecord, T>)
        return Draft<T>(result);
    else
        return result;
}

template <class T>
inline constexpr bool isRef = false;
template <class T>
inline constexpr bool isRef<Ref<T>> = true;
template <class T>
inline constexpr bool isRef<Draft<T>> = true;

template <class T>
inline constexpr bool isHandle = false;
template <class T>
inline constexpr bool isHandle<Handle<T>> = true;

} // namespace Engine
