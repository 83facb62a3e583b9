#pragma once

#include "runtime/ref.h"

#include <array>
#include <cstring>
#include <functional>

namespace Engine {

namespace Detail {

/// The content of a callback: a function, its target and the owner of the callback. All copies of a callback share one
/// body, which does not change after the callback was made.
struct CallbackBody {
    using AnyFunction = void (*)();

    explicit CallbackBody(Lifeline* owner);
    CallbackBody(const CallbackBody&) = delete;
    CallbackBody& operator=(const CallbackBody&) = delete;
    ~CallbackBody();

    std::atomic<int32_t> references = 1;
    Lifeline* owner;
    AnyFunction invoke = nullptr;
    /// The object that a method is called on, or the stored lambda. Null for a free function.
    void* target = nullptr;
    void (*deleteTarget)(void*) = nullptr;
    /// The bytes of the method or function pointer. All 0 for a lambda.
    std::array<uintptr_t, 2> functionBytes{};

    template <class FunctionPointer>
    void StoreFunction(FunctionPointer pointer) {
        static_assert(sizeof pointer <= sizeof functionBytes);
        std::memcpy(functionBytes.data(), &pointer, sizeof pointer);
    }

    template <class FunctionPointer>
    FunctionPointer LoadFunction() const {
        FunctionPointer pointer;
        std::memcpy(&pointer, functionBytes.data(), sizeof pointer);
        return pointer;
    }
};

template <class Method>
struct ClassOfMethod;
template <class Signature, class Class>
struct ClassOfMethod<Signature Class::*> {
    using Type = Class;
};

template <class T>
T* OwnerPointer(const T* owner) {
    if (!owner)
        ThrowNullReference(typeid(T*));
    return const_cast<T*>(owner);
}

template <class T, bool isWeak>
T* OwnerPointer(const Pointer<T, isWeak>& owner) {
    return &*owner;
}

[[noreturn]] void ThrowNullCallback();
[[noreturn]] void ThrowOwnerGone();

} // namespace Detail

/// A callback of any signature. It can be stored, compared and hashed, but not called.
class AnyCallback {
public:
    AnyCallback() = default;
    AnyCallback(const AnyCallback& other) : body(other.body) {
        if (body)
            body->references.fetch_add(1, std::memory_order_relaxed);
    }
    AnyCallback(AnyCallback&& other) noexcept : body(std::exchange(other.body, nullptr)) {}
    AnyCallback& operator=(AnyCallback other) noexcept {
        std::swap(body, other.body);
        return *this;
    }
    ~AnyCallback();

    /// Whether the callback is set. This stays true after its owner was destroyed; see `IsOrphaned`.
    explicit operator bool() const { return body != nullptr; }

    /// Whether the callback's owner was destroyed. False for a callback without an owner.
    bool IsOrphaned() const { return body && body->owner && body->owner->IsExpired(); }

    /// Returns the owner. Returns null if the callback has none, or if the owner's memory has been freed. An owner that
    /// was only marked as destroyed (`Object::Expire`) is still returned.
    Ref<Object> Owner() const;
    bool IsOwnedBy(const Object& object) const { return body && body->owner == object.GetLifeline(); }

    /// Two callbacks are equal if they have the same owner and call the same method or function. Callbacks with a
    /// lambda are equal only if they are copies of the same callback.
    bool operator==(const AnyCallback& other) const;
    int32_t GetHashCode() const;

protected:
    template <class>
    friend class CallbackList;
    template <class>
    friend class Completion;

    /// Calls the function without any checks. The caller must use the callback's own signature, and must keep the owner
    /// alive during the call.
    template <class R, class... Args>
    R Dispatch(std::type_identity_t<Args>&&... args) const {
        using Invoker = R (*)(const Detail::CallbackBody&, Args&&...);
        return reinterpret_cast<Invoker>(body->invoke)(*body, std::forward<Args>(args)...);
    }

    Detail::CallbackBody* body = nullptr;
};

template <class Signature = void()>
class Callback;

/// A function that can be stored and called later. It is made from an owner with a method or a lambda, or from a
/// function without an owner:
///
///     Callback<void(int)> a{this, &Hud::OnGold};
///     Callback<void(int)> b{this, [this](int gold) { Show(gold); }};
///
/// A callback holds its owner **weakly**: once the owner is destroyed, a call does nothing and returns a default value.
/// If the owner is destroyed during a call, its memory is freed only after the call. If a lambda captures `this`, the
/// callback needs `this` as its owner. To report the end of an operation, use `Completion`.
template <class R, class... Args>
class Callback<R(Args...)> : public AnyCallback {
    using Body = Detail::CallbackBody;

public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class Holder, class Method>
        requires std::is_member_function_pointer_v<Method> &&
                 std::is_invocable_r_v<R, Method, typename Detail::ClassOfMethod<Method>::Type*, Args...>
    Callback(const Holder& owner, Method method) {
        using Class = typename Detail::ClassOfMethod<Method>::Type;
        auto* object = Detail::OwnerPointer(owner);
        Start(Detail::LifelineOf(object), [](const Body& self, Args&&... args) -> R {
            auto* target = static_cast<Class*>(self.target);
            return static_cast<R>((target->*self.LoadFunction<Method>())(std::forward<Args>(args)...));
        });
        body->target = static_cast<Class*>(object);
        body->StoreFunction(method);
    }

    template <class Holder, class Function>
        requires(!std::is_member_pointer_v<Function>) && std::is_invocable_r_v<R, Function&, Args...>
    Callback(const Holder& owner, Function function) {
        Bind(Detail::LifelineOf(Detail::OwnerPointer(owner)), std::move(function));
    }

    template <class Function>
        requires(!std::is_base_of_v<AnyCallback, Function>) &&
                (!std::is_member_pointer_v<Function>) && std::is_invocable_r_v<R, Function&, Args...>
    Callback(Function function) {
        Bind(nullptr, std::move(function));
    }

    /// Throws `NullReferenceError` if the callback is not set. Also throws it if the owner was destroyed and `R` has no
    /// default value.
    R operator()(Args... args) const {
        if (!body)
            Detail::ThrowNullCallback();
        if (IsOrphaned()) {
            if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>)
                return R();
            else
                Detail::ThrowOwnerGone();
        }
        // Keeps the function alive until it returns, because the function may assign another callback to `*this`.
        const Callback self = *this;
        const Detail::CallGuard guard(body->owner);
        return self.template Dispatch<R, Args...>(std::forward<Args>(args)...);
    }

    void InvokeIfSet(Args... args) const {
        if (body)
            (*this)(std::forward<Args>(args)...);
    }

private:
    void Start(Detail::Lifeline* owner, R (*invoke)(const Body&, Args&&...)) {
        body = new Body(owner);
        body->invoke = reinterpret_cast<Body::AnyFunction>(invoke);
    }

    template <class Function>
    void Bind(Detail::Lifeline* owner, Function function) {
        if constexpr (std::is_pointer_v<Function>) {
            if (!function)
                return;
            Start(owner, [](const Body& self, Args&&... args) -> R {
                return static_cast<R>(self.LoadFunction<Function>()(std::forward<Args>(args)...));
            });
            body->StoreFunction(function);
        } else {
            Start(owner, [](const Body& self, Args&&... args) -> R {
                return static_cast<R>((*static_cast<Function*>(self.target))(std::forward<Args>(args)...));
            });
            body->target = new Function(std::move(function));
            body->deleteTarget = [](void* stored) { delete static_cast<Function*>(stored); };
        }
    }
};

template <class Signature = void()>
class Completion;

/// A callback that reports the end of an operation, such as a server's answer or a finished load. It is made like a
/// `Callback`, but it **holds a strong reference to its owner**. So it runs even if the owner has been destroyed in the
/// meantime (`Object::Expire`), and can still use the owner's memory. For example, a screen may close and still receive
/// its answer.
///
/// If an object stores a completion that it owns, it must clear the completion after use, as `RunOnce` does. Otherwise
/// the object's memory is never freed. Calling a completion that is not set does nothing.
template <class... Args>
class Completion<void(Args...)> {
    using Weak = Callback<void(Args...)>;

public:
    Completion() = default;
    Completion(std::nullptr_t) {}
    Completion(Weak callback) : callback(std::move(callback)), owner(this->callback.Owner()) {}

    template <class Holder, class Function>
        requires std::is_constructible_v<Weak, const Holder&, Function>
    Completion(const Holder& holder, Function function) : Completion(Weak(holder, std::move(function))) {}

    template <class Function>
        requires(!std::is_same_v<Function, Completion>) &&
                (!std::is_base_of_v<AnyCallback, Function>) && std::is_invocable_v<Function&, Args...>
    Completion(Function function) : callback(std::move(function)) {}

    explicit operator bool() const { return static_cast<bool>(callback); }
    bool operator==(const Completion& other) const { return callback == other.callback; }
    int32_t GetHashCode() const { return callback.GetHashCode(); }

    void operator()(Args... args) const { Completion(*this).RunOnce(std::forward<Args>(args)...); }

    /// Clears this completion and then runs the function. So a second call does nothing.
    void RunOnce(Args... args) {
        const Completion self = std::exchange(*this, Completion());
        const AnyCallback& any = self.callback;
        if (any && (self.owner || !any.body->owner))
            any.Dispatch<void, Args...>(std::forward<Args>(args)...);
    }

private:
    Weak callback;
    Ref<Object> owner;
};

} // namespace Engine
