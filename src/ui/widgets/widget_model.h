#pragma once

#include "engine/scene/component.h"
#include "foundation/collections/queueable_request_resource.h"
#include "observation/observable_dictionary.h"
#include "ui/widgets/widget_data_path.h"

namespace Nuvo {

class AbstractWidgetPopulator;
struct WidgetEventListener;

/// Holds the data that the widgets beneath it show, and tells them when it changes.
///
/// The data comes from a populator, or is a dictionary inside a parent model's data. Whenever the
/// parent announces anything, its children are handed their dictionaries again, changed or not.
class WidgetModel : public Component {
public:
    /// Gets the old value and the new one. It must not write to the model that calls it.
    using KeyObserver = ObserverCallback<Value, Value>;

    WidgetModel();

    /// Shared with whoever supplied it. A change made through it is not announced.
    const ValueDictionary& Data() const { return data; }
    bool ContainsKey(std::string_view key) const { return data.Contains(key); }
    /// Throws `KeyNotFoundError` when the key is missing.
    Value Item(std::string_view key) const;
    /// Announces the value at once, unless it equals the old one.
    void SetItem(std::string_view key, Value value) { observableWidgetData.Put(key, std::move(value)); }

    /// These start from `target`, or else the model's data, and throw when a step is missing.
    Value TraverseTree(const WidgetDataPath& path, const std::optional<ValueDictionary>& target = {}) const;
    std::optional<ValueList> GetList(const WidgetDataPath& path) const;
    std::optional<ValueDictionary> GetDictionary(const WidgetDataPath& path,
                                                 const std::optional<ValueDictionary>& target = {}) const;

    /// Shows this very dictionary, and announces every key.
    void UpdateData(const ValueDictionary& widgetData);
    void RefreshChildren() { observableWidgetData.NotifyObserversFull(); }

    /// Hears of any change, after the observers of the keys.
    void AddObserver(const Callback<>& callback) { observableWidgetData.Observe(callback); }
    void RemoveObserver(const Callback<>& callback) { observableWidgetData.RemoveObservation(callback); }
    /// Also runs it at once, when there is a populator and the key is present.
    void AddObserverOnKey(std::string_view key, const KeyObserver& callback);
    void RemoveObservationOnKey(std::string_view key, const KeyObserver& callback);

    /// Its own, or the one it inherits.
    Handle<AbstractWidgetPopulator> GetPopulator() const { return populator; }
    void SetPopulator(Handle<AbstractWidgetPopulator> value);

    /// These wait until a populator is known.
    void AddWidgetEventListener(const Ref<WidgetEventListener>& listener);
    void RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener);

    /// Pulls its data from the new parent at once. Null detaches it.
    void SetParent(Handle<WidgetModel> parent);
    /// Sets `listenPath`, then the parent.
    void ListenTo(Handle<WidgetModel> parent, WidgetDataPath path);
    /// Detaches it and forgets `listenPath`.
    void OnWidgetDestroy();

    WidgetModel& GetRootWidgetModel();
    /// The top of the tree as last handed down.
    Handle<WidgetModel> Root() const { return root; }
    IObservable<Handle<WidgetModel>>& RootChanged() { return rootChanged; }

    static void Describe(Fields<WidgetModel>& fields);
    /// Takes the populator of its node. One that listens to something, or has a child populator,
    /// also takes the nearest model above as its parent.
    static void Wire(WidgetModel& model);

    Handle<WidgetModel> parentWidgetModel;
    /// It shows the parent's dictionary at `listenPath`, or under `listenKey` in that.
    WidgetDataPath listenPath;
    std::string listenKey;
    /// Keys that new data lacks keep their values.
    bool preserveMissingKeys = false;
    ObservableDictionary<std::string, Value> observableWidgetData;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void DropReferences() override;

private:
    Handle<AbstractWidgetPopulator> FindInheritedPopulator() const;
    void AwaitParent();
    void OnFirstPopulation();
    void LeaveParent();
    void JoinParent(WidgetModel& parent);
    void AddChild(WidgetModel& child);
    void RemoveChild(WidgetModel& child);
    void SetRoot(const Handle<WidgetModel>& newRoot);
    void OnParentDirty();
    std::optional<ValueDictionary> GetDictionaryFromParent() const;
    void LogUnreadableKey(std::string_view reason) const;

    ValueDictionary data;
    Handle<AbstractWidgetPopulator> populator;
    QueueableRequestResource<Handle<AbstractWidgetPopulator>> populatorResource;
    HashSet<Handle<WidgetModel>> childModels;
    Handle<WidgetModel> root;
    SimpleObservable<Handle<WidgetModel>> rootChanged;
    /// Whether `SetParent` has linked it, rather than data having merely named its parent.
    bool isLinked = false;
    /// Linked, and served by its parent's populator. Such a model rests while it is disabled.
    bool dynamicParentAndPopulatorSet = false;
};

} // namespace Nuvo
