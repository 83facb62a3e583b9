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

/// Spelt so that `To` may be incomplete when the two are the same.
template <class From, class To>
concept PointsTo = std::same_as<From, To> || std::convertible_to<From*, To*>;

/// What a reference to a `T` reaches.
template <class T>
using Reached = std::conditional_t<std::is_base_of_v<SharedRecord, T>, const T, T>;

/// What `Ref` and `Handle` share. Copying, testing and dropping one needs only a declaration of `T`.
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

    /// The target or null. Not to be stored.
    auto* Get() const { return static_cast<Reached<T>*>(*this ? pointer : nullptr); }
    Object* GetObject() const { return *this ? lifeline->Target() : nullptr; }

    explicit operator bool() const {
        return pointer && (isWeak ? !lifeline->IsExpired() : lifeline->Target() != nullptr);
    }

    /// Throws `NullReferenceError` when null.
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

    /// Names the target, and stays the same after the target has gone.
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

/// A shared reference that keeps its target's memory. Owners hold these. Using a null one throws.
template <class T>
class Ref : public Detail::Pointer<T, false> {
public:
    using Target = T;
    using Detail::Pointer<T, false>::Pointer;

    /// The target as a `U`, or null when it is not one.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(this->GetObject());
    }

    /// The target as a `U`; throws `InvalidCastError` when it is not one. Null stays null.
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

/// A new `SharedRecord`, to be written before it is handed on as a `Ref`.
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

/// A weak reference, which reads as null once its target is gone or destroyed. Parents, siblings
/// and anything in a scene are reached by these. Using a null one throws.
template <class T>
class Handle : public Detail::Pointer<T, true> {
public:
    using Target = T;
    using Detail::Pointer<T, true>::Pointer;

    /// A reference to the target, or null.
    Ref<T> Lock() const { return *this; }

    /// The target as a `U`, or null when it is not one.
    template <class U>
    Handle<U> As() const {
        return dynamic_cast<U*>(this->GetObject());
    }
};

template <class T>
Ref(T*) -> Ref<T>;
template <class T>
Handle(T*) -> Handle<T>;

/// Constructs a `T`, then runs its `OnConstructed`. Gives a `Ref`, or a `Draft` of a `SharedRecord`.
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
