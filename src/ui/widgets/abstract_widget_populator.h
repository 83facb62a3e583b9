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

/// Marks an argument that may be missing or null: `ReadArguments(args, id, Optional(title, "Heroes"))`.
template <class T>
struct OptionalArgument {
    T& target;
    T fallback;
};

template <class T>
OptionalArgument<T> Optional(T& target, std::type_identity_t<T> fallback = T()) {
    return {target, std::move(fallback)};
}

/// Builds a screen's widget data and answers its widgets. It brings a `WidgetModel` to its node.
///
///     ReadArguments(args, sortOrder);                                          // when it is set up
///     AddCallback("on_hero_selected", &HeroListPopulator::OnHeroSelected);     // void OnHeroSelected(int index)
///     KeepFilled(&HeroListPopulator::Refill, HeroStore::Instance().userHeroes); // when it starts
///
/// In the late update, a dirty populator hands its data to the model, once however much changed.
class AbstractWidgetPopulator : public Component {
public:
    /// Preview mode: populators show their `DesignerData` and leave the game's stores alone.
    static inline bool useDesignerData = false;

    virtual void StartPopulating();
    virtual void StopPopulating() { observations.Clear(); }

    void SetDirty() { dirty = true; }
    virtual ValueDictionary GetData() { return widgetData; }
    virtual void RefreshModels();
    void AddWidgetModel(Handle<WidgetModel> model) { widgetModel = std::move(model); }

    /// A missing callback throws, except with `ignoreMissing` or in preview mode.
    virtual ViewCallback GetCallback(std::string_view name, bool ignoreMissing = false);
    ViewCallback GetCallbackOnParent(std::string_view name);

    virtual Ref<AbstractWidgetAssetProvider> GetAssetProvider();

    void AddWidgetEventListener(const Ref<WidgetEventListener>& listener);
    void RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener);
    /// Queues it for those listening now, who hear it just before or after the next refresh.
    void EmitWidgetEvent(const WidgetEventType& eventType, const ValueList& arguments = {});

    /// One JSON object.
    const std::string& DesignerData() const { return designerData; }

    static void Describe(Fields<AbstractWidgetPopulator>& fields);

    Handle<WidgetModel> widgetModel;
    /// Whether a callback that is missing here is sought in the populators above.
    bool useParentCallbacks = false;
    SceneEvent<> onWidgetDataUpdated{this};

protected:
    /// Offers a method to the widgets, in place of any callback of that name. The method takes either
    /// the whole `const ValueList&`, or the leading arguments as the types it wants.
    template <class T, class R, class... Args>
    void AddCallback(std::string_view name, R (T::*method)(Args...)) {
        AddCallback(name, [self = static_cast<T*>(this), method](Args... arguments) { (self->*method)(arguments...); });
    }

    /// The same for a function or lambda, which may capture `this`.
    template <class Function>
    void AddCallback(std::string_view name, Function function) {
        SetCallback(name, std::function(std::move(function)));
    }

    /// Runs `refill` now and whenever a source changes, until the populator stops, and shows what it wrote. It need
    /// not call `SetDirty`.
    template <class T, std::convertible_to<ObservationSource>... Sources>
    void KeepFilled(void (T::*refill)(), Sources&&... sources) {
        const ObserverCallback<> run{this, [self = static_cast<T*>(this), refill] {
                                         self->SetDirty();
                                         (self->*refill)();
                                     }};
        (observations.Observe(std::forward<Sources>(sources), run), ...);
        run();
    }

    /// Reads what the screen was opened with, in order; `std::ignore` skips one. An argument that is missing or null
    /// suits only a variable that can be null itself, or that is wrapped in `Optional`. Any other misfit throws.
    template <class... Targets>
    void ReadArguments(const ValueList& arguments, Targets&&... targets) const {
        int position = 0;
        (ReadArgument(arguments, position++, targets), ...);
    }

    void OnAttached() override;
    void OnCreate() override;
    void OnLateUpdate() override;
    void DropReferences() override;

    ValueDictionary widgetData;
    Dictionary<std::string, ViewCallback> callbacks;
    /// What is observed through this ends when the populator stops.
    ObservationSet observations;

private:
    /// The listeners of one execution type.
    struct Audience {
        std::vector<Ref<WidgetEventListener>> listeners;
        int queuedEventCount = 0;
    };

    template <class R, class... Args>
    void SetCallback(std::string_view name, std::function<R(Args...)> function) {
        callbacks.Set(name, {this, [function](const ValueList& arguments) {
                                 if constexpr (std::is_same_v<void(Args...), void(const ValueList&)>) {
                                     function(arguments);
                                 } else {
                                     [&]<size_t... index>(std::index_sequence<index...>) {
                                         function(arguments.Get(index).template As<std::decay_t<Args>>()...);
                                     }(std::index_sequence_for<Args...>());
                                 }
                             }});
    }

    template <class T>
    void ReadArgument(const ValueList& arguments, int position, T& target) const {
        try {
            target = arguments.Get(position).template As<T>();
        } catch (const InvalidCastError& error) {
            ThrowWrongArgument(position, error);
        }
    }

    template <class T>
    void ReadArgument(const ValueList& arguments, int position, OptionalArgument<T>& optional) const {
        if (arguments.Get(position).IsNull())
            optional.target = std::move(optional.fallback);
        else
            ReadArgument(arguments, position, optional.target);
    }

    void ReadArgument(const ValueList&, int, decltype(std::ignore)&) const {}

    [[noreturn]] void ThrowWrongArgument(int position, const InvalidCastError& error) const;

    Audience& AudienceOf(WidgetEventExecutionType type) { return widgetEventListeners.at(static_cast<size_t>(type)); }
    void DeliverEvents(WidgetEventExecutionType type);
    void WriteToData(const ValueList& arguments);
    void OpenUrl(const ValueList& arguments);

    std::string designerData;
    std::array<Audience, 2> widgetEventListeners;
    bool dirty = false;
};

} // namespace Nuvo
