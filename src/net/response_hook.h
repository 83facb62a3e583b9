#pragma once

#include "runtime/fields.h"

#include <any>

namespace Nuvo {

/// The request that an answer belongs to.
struct RequestView {
    /// The path of the request, with its leading slash. Empty if the client no longer waits for an answer to the
    /// request, for example after a timeout.
    std::string uri;
    DictionaryRef data;
};

namespace HookDetail {

template <class Result, class Class, class First, class... Rest>
std::remove_cvref_t<First> FirstParameterOf(Result (Class::*)(First, Rest...));
template <class Result, class Class, class First, class... Rest>
std::remove_cvref_t<First> FirstParameterOf(Result (Class::*)(First, Rest...) const);
template <class Lambda>
auto FirstParameterOf(Lambda) -> decltype(FirstParameterOf(&Lambda::operator()));

} // namespace HookDetail

/// A callback for one member of the server's answers and pushes. It doesn't keep its owner alive. The member is
/// converted to the type of the callback's first parameter, usually on the network thread.
class ResponseHook {
public:
    ResponseHook() = default;

    explicit operator bool() const { return static_cast<bool>(callback); }
    bool IsOwnedBy(const Object& owner) const { return callback.IsOwnedBy(owner); }
    Ref<Object> Owner() const { return callback.Owner(); }

    const std::type_info& DataType() const { return *dataType; }
    /// Converts the member to the hook's type. Throws if that is not possible.
    std::any GetData(const Value& member, const std::string& key) const { return convert(member, key); }
    void DoDataCallback(const std::any& data, const std::optional<RequestView>& request) const {
        callback(data, request);
    }

protected:
    using Converter = std::function<std::any(const Value& member, const std::string& key)>;

    template <class Data>
    static std::any Convert(const Value& member, const std::string& key) {
        LenientReadContext context(key);
        return std::any(FromValue<Data>(member, context));
    }

    template <bool takesRequest, class Data, class Holder, class Function>
    void Bind(const Holder& owner, Converter converter, Function function) {
        using Request = const std::optional<RequestView>&;
        using Typed =
            std::conditional_t<takesRequest, Callback<void(const Data&, Request)>, Callback<void(const Data&)>>;
        dataType = &typeid(Data);
        convert = std::move(converter);
        callback = {owner, [typed = Typed(owner, std::move(function))](const std::any& data, Request request) {
                        if constexpr (takesRequest)
                            typed(std::any_cast<const Data&>(data), request);
                        else
                            typed(std::any_cast<const Data&>(data));
                    }};
    }

private:
    const std::type_info* dataType = &typeid(void);
    Converter convert;
    Callback<void(const std::any&, const std::optional<RequestView>&)> callback;
};

/// A hook with one parameter, written as `{this, &UserStore::OnUser}` or as an owner and a lambda. To distinguish a
/// null member from an empty one, use a `Ref` or a `std::optional` as the parameter.
struct ResponseHookCallback : ResponseHook {
    ResponseHookCallback() = default;

    template <class Holder, class Function>
    ResponseHookCallback(const Holder& owner, Function function) {
        using Data = decltype(HookDetail::FirstParameterOf(function));
        Bind<false, Data>(owner, &Convert<Data>, std::move(function));
    }

    /// Uses `converter` for the member instead of the usual conversion. It must return the type of the function's
    /// parameter.
    template <class Holder, class Function>
    ResponseHookCallback(const Holder& owner, Converter converter, Function function) {
        using Data = decltype(HookDetail::FirstParameterOf(function));
        Bind<false, Data>(owner, std::move(converter), std::move(function));
    }
};

/// A hook whose second parameter is the request to which the answer belongs. This parameter can be null, for example
/// for a push.
struct ResponseHookCallbackWithRequest : ResponseHook {
    template <class Holder, class Function>
    ResponseHookCallbackWithRequest(const Holder& owner, Function function) {
        using Data = decltype(HookDetail::FirstParameterOf(function));
        Bind<true, Data>(owner, &Convert<Data>, std::move(function));
    }
};

} // namespace Nuvo
