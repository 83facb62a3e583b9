#pragma once

#include "runtime/codec.h"
#include "runtime/event.h"

namespace Engine {

class Component;

/// A method that runs when an event is raised. Data files bind it, as in `onClick="@menu.Open('shop')"`.
struct EventBinding {
    /// The component or node that has the method.
    Handle<Object> target;
    std::string method;
    /// The arguments for the method. If there are none, the method gets the arguments of the event.
    ListRef arguments;
};

class SceneEventBase {
public:
    SceneEventBase(const SceneEventBase&) = delete;
    SceneEventBase& operator=(const SceneEventBase&) = delete;

    /// Binds a method to the event. If the target is a node, the method can also belong to one of its components.
    /// Throws `ArgumentError` if no method with that name is registered for them.
    void Bind(EventBinding binding);

    static void Read(const Value& data, SceneEventBase& target, ReadContext& context);
    static Value Write(const SceneEventBase& source, WriteContext& context);

protected:
    explicit SceneEventBase(Component& owner);
    virtual ~SceneEventBase() = default;

private:
    friend class Component;

    virtual void AddListener(Callback<void(const ListRef&)> call) = 0;
    virtual void RemoveListeners() = 0;
    void Reset();

    std::vector<EventBinding> bindings;
};

/// An event of a component, to which data files can bind methods. It removes its listeners when the component is
/// destroyed. Declare it as `SceneEvent<bool> onValueChanged{this};`, and add it to the fields in `Describe`.
template <class... Args>
class SceneEvent final : public Event<Args...>, public SceneEventBase {
public:
    explicit SceneEvent(Component* owner) : SceneEventBase(*owner) {}

private:
    void AddListener(Callback<void(const ListRef&)> call) override {
        this->Add({call.Owner(), [call](Args... args) { call(ListRef(std::vector<Value>{Pack(args)...})); }});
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
