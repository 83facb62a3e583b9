#pragma once

#include "engine/scene/scene_event.h"
#include "ui/widgets/widget_model.h"

namespace Nuvo {

class AbstractWidgetAssetProvider;

/// Shows a piece of its model's data, or turns what the player does into a populator's callback.
/// Unless data names a model, it takes the nearest one: on its own node or above.
class Widget : public Component {
public:
    /// Where a widget starts observing. It runs at creation, and again when a collection gives it new data.
    virtual void Setup(const ValueList& /*arguments*/ = {}) {}

    Handle<WidgetModel> GetModel() const { return widgetModel; }
    /// May be null.
    virtual Ref<AbstractWidgetAssetProvider> GetAssetProvider() const;
    std::string GetObjectPath() const { return Node().Path(); }

    /// Detaches the model from its parent.
    void OnWidgetDestroy();
    void DestroyWidget();

    /// Calls the populator's callback with the items of the model's list under `argsKey`, if there
    /// is one, followed by `extraArguments`.
    void CallMethod(std::string_view methodKey, std::string_view argsKey = {}, const ValueList& extraArguments = {},
                    bool ignoreMissing = false) const;
    static void CallMethod(const Handle<WidgetModel>& model, const SceneNode& caller, std::string_view methodKey,
                           std::string_view argsKey = {}, const ValueList& extraArguments = {},
                           bool ignoreMissing = false);
    /// For a change of a control: does nothing while it only takes on the state of a row's new entry.
    void ReportChange(std::string_view methodKey, std::string_view argsKey, const Value& state) const;

    /// Puts what the player did with a control into the data. There a refresh, or the next row object to show the
    /// entry, finds it.
    void KeepState(const WidgetDataKey& key, const Value& state) const;

    static void Describe(Fields<Widget>& fields);
    static void Wire(Widget& widget);

    Handle<WidgetModel> widgetModel;

protected:
    /// Exists while a collection gives a row its entry.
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

    /// `ObserveKey<&ColorWidget::UpdateColor>(colorDataKey)` runs the method whenever the key is
    /// announced, and at once if it is there. The method takes the value, or nothing; what it throws is
    /// logged with this widget's path. Observing again adds nothing, nor does an empty key or a missing model.
    template <auto method>
    void ObserveKey(const WidgetDataKey& key) {
        if (widgetModel && !key.IsEmpty())
            widgetModel->AddObserverOnKey(key.keyAsString, {this, &Widget::HearKey<method>});
    }

    template <auto method>
    void StopObservingKey(const WidgetDataKey& key) {
        if (widgetModel)
            widgetModel->RemoveObservationOnKey(key.keyAsString, {this, &Widget::HearKey<method>});
    }

    /// The same for any change of the data. It never runs at once.
    template <auto method>
    void ObserveModel() {
        if (widgetModel)
            widgetModel->AddObserver({this, &Widget::HearModel<method>});
    }

    template <auto method>
    void StopObservingModel() {
        if (widgetModel)
            widgetModel->RemoveObserver({this, &Widget::HearModel<method>});
    }

    /// When a test of presence is first made. Any other is made at once if its key is there.
    enum class FirstTest { OnNextChange, AtOnce };

    template <auto method>
    void ObserveCondition(const WidgetConditionDataKey& key, FirstTest firstTest = FirstTest::AtOnce) {
        if (!key.TestsPresence())
            return ObserveKey<method>(key);
        ObserveModel<method>();
        if (widgetModel && firstTest == FirstTest::AtOnce)
            HearModel<method>();
    }

    /// The key's value. Without one, these log, each in its own words, under a kind such as "TextWidget".
    std::optional<Value> ReadKey(std::string_view kind, const WidgetDataKey& key) const;
    std::optional<Value> ReadKeyNamingModel(std::string_view kind, const WidgetDataKey& key) const;

    /// Logs a value that does not convert, and lets the error go on.
    bool TestCondition(std::string_view kind, const WidgetConditionDataKey& key) const;

    /// Logs "[kind]path - problem".
    void LogProblem(std::string_view kind, std::string_view problem) const;

    /// For wiring: fills a reference that data left out from this node or, failing that, from beneath it.
    template <class T>
    void FindUnlessSet(Handle<T>& reference) const {
        if (!reference)
            reference = GetComponentInChildren<T>(Inactive::Include);
    }

    /// For wiring: from the direct children that have one.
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
    void HearModel() {
        RunLogged(this, [&] { (static_cast<OwnerOf<method>*>(this)->*method)(); });
    }

    template <auto method>
    void HearKey(const Value& /*previous*/, const Value& value) {
        if constexpr (std::is_invocable_v<decltype(method), OwnerOf<method>*>)
            HearModel<method>();
        else
            RunLogged(this, [&] { (static_cast<OwnerOf<method>*>(this)->*method)(value); });
    }
};

} // namespace Nuvo
