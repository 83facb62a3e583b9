#pragma once

#include "runtime/codec.h"
#include "runtime/event.h"

namespace Engine {

class Component;

/// A call that data attached to an event, such as `onClick="@menu.Open('shop')"`.
struct EventBinding {
    /// A component, or a node.
    Handle<Object> target;
    std::string method;
    /// Without any, the method gets the event's own arguments.
    ValueList arguments;
};

class SceneEventBase {
public:
    SceneEventBase(const SceneEventBase&) = delete;
    SceneEventBase& operator=(const SceneEventBase&) = delete;

    /// Calls a method that the target's type has registered; throws `ArgumentError` when it has none of that name.
    void Bind(EventBinding binding);

    static void Read(const Value& data, SceneEventBase& target, ReadContext& context);
    static Value Write(const SceneEventBase& source, WriteContext& context);

protected:
    explicit SceneEventBase(Component& owner);
    virtual ~SceneEventBase() = default;

private:
    friend class Component;

    virtual void AddBound(Callback<void(const ValueList&)> call) = 0;
    virtual void RemoveListeners() = 0;
    void Reset();

    std::vector<EventBinding> bindings;
};

/// An event of a component, which data can bind and which lets go of its listeners when the
/// component is destroyed. Declare it as `SceneEvent<bool> onValueChanged{this};` and list it as a field.
template <class... Args>
class SceneEvent final : public Event<Args...>, public SceneEventBase {
public:
    explicit SceneEvent(Component* owner) : SceneEventBase(*owner) {}

private:
    void AddBound(Callback<void(const ValueList&)> call) override {
        this->Add({call.Owner(), [call](Args... args) { call(ValueList(std::vector<Value>{Pack(args)...})); }});
    }

    void RemoveListeners() override { this->Clear(); }

    template <class T>
    static Value Pack(const T& argument) {
        if constexpr (std::is_constructible_v<Value, const T&>)
            return Value(argument);
        else if constexpr (std::is_base_of_v<Object, T>)
            return Value(&argument);
        else
            return Value::Box(argument);
    }
};

template <class... Args>
struct Codec<SceneEvent<Args...>> {
    static void Read(const Value& data, SceneEventBase& target, ReadContext& context) {
        SceneEventBase::Read(data, target, context);
    }
    static Value Write(const SceneEventBase& source, WriteContext& context) {
        return SceneEventBase::Write(source, context);
    }
};

} // namespace Engine
