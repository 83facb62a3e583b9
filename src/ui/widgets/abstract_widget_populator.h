#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "observation/observation_set.h"
#include "ui/widgets/view_callback.h"

namespace Nuvo {

class AbstractWidgetAssetProvider;
class WidgetModel;
struct WidgetEventListener;
struct WidgetEventType;
enum class WidgetEventExecutionType;

/// Marks an argument that may be missing or null. The variable is then set to the second parameter:
/// `ReadArguments(args, id, Optional(title, "Heroes"))`.
template <class T>
struct OptionalArgument {
    T& target;
    T fallback;
};

template <class T>
OptionalArgument<T> Optional(T& target, std::type_identity_t<T> fallback = T()) {
    return {target, std::move(fallback)};
}

/// Prepares the data that widgets show, and has the callbacks that they call. It also adds a `WidgetModel` to its node,
/// if there is none yet.
///
///     ReadArguments(args, sortOrder);                                          // when it is set up
///     AddCallback("on_hero_selected", &HeroListPopulator::OnHeroSelected);     // void OnHeroSelected(int index)
///     CallNowAndOnChange(&HeroListPopulator::Refill, HeroStore::Instance().userHeroes); // when it starts
///
/// After a call of `SetDirty`, the populator passes its data to the model in the next late update. It does so only
/// once, even if the data has changed several times.
class AbstractWidgetPopulator : public Component {
public:
    /// Whether the program only shows a preview of a view. Populators then show their `DesignerData` instead of the
    /// game's data.
    static inline bool useDesignerData = false;

    virtual void StartPopulating();
    virtual void StopPopulating() { observations.Clear(); }

    void SetDirty() { dirty = true; }
    virtual DictionaryRef GetData() { return widgetData; }
    virtual void RefreshModels();
    void AddWidgetModel(Handle<WidgetModel> model) { widgetModel = std::move(model); }

    /// Returns the callback with this name. If it is missing, throws `KeyNotFoundError`. With `ignoreMissing` or in a
    /// preview, returns null instead.
    virtual ViewCallback GetCallback(std::string_view name, bool ignoreMissing = false);
    ViewCallback GetCallbackOnParent(std::string_view name);

    virtual Ref<AbstractWidgetAssetProvider> GetAssetProvider();

    void AddWidgetEventListener(const Ref<WidgetEventListener>& listener);
    void RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener);
    /// Sends an event to the widgets that are listening for its type now. They receive it in the next late update,
    /// either just before or just after the populator's refresh.
    void EmitWidgetEvent(const WidgetEventType& eventType, const ListRef& arguments = {});

    /// The data for previews, as the text of a JSON object.
    const std::string& DesignerData() const { return designerData; }

    static void Describe(Fields<AbstractWidgetPopulator>& fields);

    Handle<WidgetModel> widgetModel;
    /// Whether a callback that is missing here is searched for in the populators above this one.
    bool useParentCallbacks = false;
    SceneEvent<> onWidgetDataUpdated{this};

protected:
    /// Adds a callback that widgets can call by this name. The method's parameters are the first arguments of the call,
    /// or a single `const ListRef&` with all arguments.
    template <class T, class R, class... Args>
    void AddCallback(std::string_view name, R (T::*method)(Args...)) {
        AddCallback(name, [self = static_cast<T*>(this), method](Args... arguments) { (self->*method)(arguments...); });
    }

    /// Adds a function or a lambda as a callback. The lambda may capture `this`.
    template <class Function>
    void AddCallback(std::string_view name, Function function) {
        SetCallback(name, std::function(std::move(function)));
    }

    /// Calls `refill` now, and again whenever one of the sources changes, until the populator stops. Also calls
    /// `SetDirty` each time, so `refill` need not do that.
    template <class T, std::convertible_to<ObservationSource>... Sources>
    void CallNowAndOnChange(void (T::*refill)(), Sources&&... sources) {
        const ObserverCallback<> refillAndSetDirty{this, [self = static_cast<T*>(this), refill] {
                                                       self->SetDirty();
                                                       (self->*refill)();
                                                   }};
        (observations.Observe(std::forward<Sources>(sources), refillAndSetDirty), ...);
        refillAndSetDirty();
    }

    /// Sets the variables to the arguments with which the screen was opened, in the same order. Throws
    /// `InvalidCastError` if an argument has the wrong type, or if it is missing and its variable can't be null. Use
    /// `std::ignore` to skip an argument, and `Optional` if it may be missing.
    template <class... Targets>
    void ReadArguments(const ListRef& arguments, Targets&&... targets) const {
        int position = 0;
        (ReadArgument(arguments, position++, targets), ...);
    }

    void OnAttached() override;
    void OnCreate() override;
    void OnLateUpdate() override;
    void DropReferences() override;

    DictionaryRef widgetData;
    Dictionary<std::string, ViewCallback> callbacks;
    /// Observe stores and observables through this set. The observation ends when the populator stops.
    ObservationSet observations;

private:
    /// Contains event listeners. The populator has one object for the listeners that run just before it passes its data
    /// to the widgets, and another for those that run just after that. The `executionType` of a listener decides to
    /// which it belongs.
    struct ListenerGroup {
        std::vector<Ref<WidgetEventListener>> listeners;
        int queuedEventCount = 0;
    };

    template <class R, class... Args>
    void SetCallback(std::string_view name, std::function<R(Args...)> function) {
        callbacks.Set(name, {this, [function](const ListRef& arguments) {
                                 if constexpr (std::is_same_v<void(Args...), void(const ListRef&)>) {
                                     function(arguments);
                                 } else {
                                     // Converts the arguments to the types of the parameters.
                                     [&]<size_t... index>(std::index_sequence<index...>) {
                                         function(arguments.Get(index).template As<std::decay_t<Args>>()...);
                                     }(std::index_sequence_for<Args...>());
                                 }
                             }});
    }

    template <class T>
    void ReadArgument(const ListRef& arguments, int position, T& target) const {
        try {
            target = arguments.Get(position).template As<T>();
        } catch (const InvalidCastError& error) {
            ThrowWrongArgument(position, error);
        }
    }

    template <class T>
    void ReadArgument(const ListRef& arguments, int position, OptionalArgument<T>& optional) const {
        if (arguments.Get(position).IsNull())
            optional.target = std::move(optional.fallback);
        else
            ReadArgument(arguments, position, optional.target);
    }

    void ReadArgument(const ListRef&, int, decltype(std::ignore)&) const {}

    [[noreturn]] void ThrowWrongArgument(int position, const InvalidCastError& error) const;

    ListenerGroup& ListenersOf(WidgetEventExecutionType type) {
        return widgetEventListeners.at(static_cast<size_t>(type));
    }
    void DeliverEvents(WidgetEventExecutionType type);
    void WriteToData(const ListRef& arguments);
    void OpenUrl(const ListRef& arguments);

    std::string designerData;
    std::array<ListenerGroup, 2> widgetEventListeners;
    bool dirty = false;
};

} // namespace Nuvo
