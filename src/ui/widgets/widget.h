#pragma once

#include "engine/scene/scene_event.h"
#include "ui/widgets/widget_model.h"

namespace Nuvo {

class AbstractWidgetAssetProvider;

/// The base class of widgets, which show data from a `WidgetModel` or call the populator when the player uses a
/// control. By default, a widget uses the nearest model, on its own node or above.
class Widget : public Component {
public:
    /// Starts to observe the widget's data. This runs when the widget is created, and may run again later.
    virtual void Setup(const ListRef& /*arguments*/ = {}) {}

    Handle<WidgetModel> GetModel() const { return widgetModel; }
    /// Returns the asset provider of the populator, or else the default one. May be null.
    virtual Ref<AbstractWidgetAssetProvider> GetAssetProvider() const;
    std::string GetObjectPath() const { return Node().Path(); }

    /// Disconnects `widgetModel` from its parent model, so that it receives no more data from there.
    void OnWidgetDestroy();
    void DestroyWidget();

    /// Calls a callback of the populator. The arguments are the items of the list under `argsKey` in the model's data,
    /// if there is one, and then `extraArguments`.
    void CallMethod(std::string_view methodKey, std::string_view argsKey = {}, const ListRef& extraArguments = {},
                    bool ignoreMissing = false) const;
    static void CallMethod(const Handle<WidgetModel>& model, const SceneNode& caller, std::string_view methodKey,
                           std::string_view argsKey = {}, const ListRef& extraArguments = {},
                           bool ignoreMissing = false);
    /// Calls a callback of the populator after a control has changed. Does nothing if the control has changed only
    /// because its list row now shows another entry.
    void ReportChange(std::string_view methodKey, std::string_view argsKey, const Value& state) const;

    /// Stores the state of a control in the widget data. So the control keeps its state when the widgets are refreshed,
    /// or when its list row leaves the screen and comes back.
    void StoreInWidgetData(const WidgetDataKey& key, const Value& state) const;

    static void Describe(Fields<Widget>& fields);
    static void Wire(Widget& widget);

    Handle<WidgetModel> widgetModel;

protected:
    /// While an object of this class exists, `ReportChange` does nothing. A collection widget creates one while it
    /// makes one of its rows show another entry.
    class RowBinding {
    public:
        RowBinding() { ++count; }
        ~RowBinding() { --count; }
        RowBinding(const RowBinding&) = delete;
        RowBinding& operator=(const RowBinding&) = delete;

        static bool IsOngoing() { return count > 0; }

    private:
        static inline int count = 0;
    };

    void OnCreate() override { Setup(); }

    /// Calls a method whenever the value of `key` is updated. Also calls it immediately if the key already exists and
    /// the model has a populator:
    ///
    ///     ObserveKey<&ColorWidget::UpdateColor>(colorDataKey);
    ///
    /// The method has the value as its only parameter, or no parameter. If it throws, the error is logged with this
    /// widget's path. Observing the same key again does not add a second observer. Does nothing if the key is empty or
    /// there is no model.
    template <auto method>
    void ObserveKey(const WidgetDataKey& key) {
        if (widgetModel && !key.IsEmpty())
            widgetModel->AddObserverOnKey(key.keyAsString, {this, &Widget::OnKeyChanged<method>});
    }

    template <auto method>
    void StopObservingKey(const WidgetDataKey& key) {
        if (widgetModel)
            widgetModel->RemoveObservationOnKey(key.keyAsString, {this, &Widget::OnKeyChanged<method>});
    }

    /// Calls a method after each change of the model's data. Unlike `ObserveKey`, never calls it immediately.
    template <auto method>
    void ObserveModel() {
        if (widgetModel)
            widgetModel->AddObserver({this, &Widget::OnModelChanged<method>});
    }

    template <auto method>
    void StopObservingModel() {
        if (widgetModel)
            widgetModel->RemoveObserver({this, &Widget::OnModelChanged<method>});
    }

    /// When `ObserveCondition` calls its method for the first time: when the data changes, or at once. This setting is
    /// only for conditions that test whether a key exists, such as "hero?".
    enum class FirstTest { OnNextChange, AtOnce };

    template <auto method>
    void ObserveCondition(const WidgetConditionDataKey& key, FirstTest firstTest = FirstTest::AtOnce) {
        if (!key.TestsPresence())
            return ObserveKey<method>(key);
        ObserveModel<method>();
        if (widgetModel && firstTest == FirstTest::AtOnce)
            OnModelChanged<method>();
    }

    /// Returns the value of a key. If the key is missing, returns null and, unless the widget is inactive, logs an
    /// error. `nameInLog` names the kind of widget in the error message.
    std::optional<Value> ReadKey(std::string_view nameInLog, const WidgetDataKey& key) const;
    /// Like `ReadKey`, but logs an error about a missing key even if the widget is inactive. The error message also
    /// contains the name of the model.
    std::optional<Value> ReadKeyOrLogError(std::string_view nameInLog, const WidgetDataKey& key) const;

    /// Returns whether a condition is true. If the value has the wrong type for it, logs an error and throws. Also
    /// throws if the key is missing, unless the condition tests whether the key exists.
    bool TestCondition(std::string_view nameInLog, const WidgetConditionDataKey& key) const;

    /// Logs an error of the form "[nameInLog]path - problem".
    void LogProblem(std::string_view nameInLog, std::string_view problem) const;

    /// Sets `reference` to a component on this node or below it, unless it is already set. For use in `Wire` functions.
    template <class T>
    void FindUnlessSet(Handle<T>& reference) const {
        if (!reference)
            reference = GetComponentInChildren<T>(Inactive::Include);
    }

    /// Returns the component of this type from each direct child that has one. For use in `Wire` functions.
    template <class T>
    static std::vector<Handle<T>> ComponentsOfChildren(const SceneNode& parent) {
        std::vector<Handle<T>> found;
        for (const Ref<SceneNode>& child : parent.Children()) {
            if (Handle<T> component = child->GetComponent<T>())
                found.push_back(std::move(component));
        }
        return found;
    }

private:
    template <auto method>
    using OwnerOf = typename Engine::Detail::ClassOfMethod<decltype(method)>::Type;

    template <auto method>
    void OnModelChanged() {
        RunAndLogErrors(this, [&] { (static_cast<OwnerOf<method>*>(this)->*method)(); });
    }

    template <auto method>
    void OnKeyChanged(const Value& /*previous*/, const Value& value) {
        if constexpr (std::is_invocable_v<decltype(method), OwnerOf<method>*>)
            OnModelChanged<method>();
        else
            RunAndLogErrors(this, [&] { (static_cast<OwnerOf<method>*>(this)->*method)(value); });
    }
};

} // namespace Nuvo
