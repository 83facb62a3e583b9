#pragma once

#include "engine/scene/component.h"
#include "foundation/collections/queueable_request_resource.h"
#include "observation/observable_dictionary.h"
#include "ui/widgets/widget_data_path.h"

namespace Nuvo {

class AbstractWidgetPopulator;
struct WidgetEventListener;

/// Holds the data that the widgets on its node and below show, and notifies them when the data changes.
///
/// The data comes from a populator, or it is a dictionary inside the data of a parent model. After any change of the
/// parent's data, its active child models receive their dictionaries again, even if these have not changed.
class WidgetModel : public Component {
public:
    /// A callback that receives the old and the new value of a key. It must not change the data of the model that calls
    /// it.
    using KeyObserver = ObserverCallback<Value, Value>;

    WidgetModel();

    /// Returns the data, which may be shared with the populator or the parent model. Changing it here notifies nobody.
    const DictionaryRef& Data() const { return data; }
    bool ContainsKey(std::string_view key) const { return data.Contains(key); }
    /// Returns the value of a key. Throws `KeyNotFoundError` if the key is missing.
    Value Item(std::string_view key) const;
    /// Sets the value of a key. Notifies the observers immediately if the value differs from the old one.
    void SetItem(std::string_view key, Value value) { observableWidgetData.Put(key, std::move(value)); }

    /// This and the next two functions return the value at a path. The path begins in `target`, or else in the model's
    /// data. They throw if a step of the path is missing.
    Value TraverseTree(const WidgetDataPath& path, const std::optional<DictionaryRef>& target = {}) const;
    std::optional<ListRef> GetList(const WidgetDataPath& path) const;
    std::optional<DictionaryRef> GetDictionary(const WidgetDataPath& path,
                                               const std::optional<DictionaryRef>& target = {}) const;

    /// Replaces the model's data, or adds to it if `preserveMissingKeys` is true. Then notifies the observers of all
    /// keys.
    void UpdateData(const DictionaryRef& newData);
    void RefreshChildren() { observableWidgetData.NotifyObserversFull(); }

    /// Calls `callback` after each change of the data. It runs after the observers of the changed keys.
    void AddObserver(const Callback<>& callback) { observableWidgetData.Observe(callback); }
    void RemoveObserver(const Callback<>& callback) { observableWidgetData.RemoveObservation(callback); }
    /// Calls `callback` whenever the value of the key is updated. Also calls it immediately if the key exists and the
    /// model has a populator.
    void AddObserverOnKey(std::string_view key, const KeyObserver& callback);
    void RemoveObservationOnKey(std::string_view key, const KeyObserver& callback);

    /// Returns the model's own populator, or the one that it inherits from its parent.
    Handle<AbstractWidgetPopulator> GetPopulator() const { return populator; }
    void SetPopulator(Handle<AbstractWidgetPopulator> value);

    /// Adds a listener for events of the populator. If the model has no populator yet, this function and
    /// `RemoveWidgetEventListener` take effect when it gets one.
    void AddWidgetEventListener(const Ref<WidgetEventListener>& listener);
    void RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener);

    /// Connects this model to a parent, from which it then receives its data. Null disconnects it from its parent.
    void SetParent(Handle<WidgetModel> parent);
    /// Makes this model show the dictionary at `path` in the parent's data.
    void ListenTo(Handle<WidgetModel> parent, WidgetDataPath path);
    /// Disconnects this model from its parent and clears `listenPath`. The model can be connected again later.
    void StopListening();
    void OnWidgetDestroy();

    WidgetModel& GetRootWidgetModel();
    /// Returns the stored model at the top of the tree, which may be outdated. In contrast, `GetRootWidgetModel`
    /// searches for it.
    Handle<WidgetModel> Root() const { return root; }
    IObservable<Handle<WidgetModel>>& RootChanged() { return rootChanged; }

    static void Describe(Fields<WidgetModel>& fields);
    /// Sets the populator to the one on this node, and the parent to the nearest model above, if the XML has not set
    /// them. Only a model with a `listenPath`, a `listenKey` or a `ChildWidgetPopulator` gets a parent in this way.
    static void Wire(WidgetModel& model);

    Handle<WidgetModel> parentWidgetModel;
    /// The path of a dictionary in the parent's data. This model shows that dictionary or, if `listenKey` is set, the
    /// dictionary under this key inside it.
    WidgetDataPath listenPath;
    std::string listenKey;
    /// Whether `UpdateData` keeps the old values of keys that are missing in the new data.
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
    void AwaitParentData();
    void ConnectIfParentHasData();
    void LeaveParent();
    void JoinParent(WidgetModel& parent);
    void AddChild(WidgetModel& child);
    void RemoveChild(WidgetModel& child);
    void SetRoot(const Handle<WidgetModel>& newRoot);
    void OnParentDirty();
    std::optional<DictionaryRef> GetDictionaryFromParent() const;
    void LogUnreadableKey(std::string_view reason) const;

    DictionaryRef data;
    Handle<AbstractWidgetPopulator> populator;
    QueueableRequestResource<Handle<AbstractWidgetPopulator>> populatorResource;
    HashSet<Handle<WidgetModel>> childModels;
    Handle<WidgetModel> root;
    SimpleObservable<Handle<WidgetModel>> rootChanged;
    /// Whether `SetParent` has connected this model to its parent. Before that, `parentWidgetModel` may already be set
    /// from XML.
    bool isConnectedToParent = false;
    /// Whether this model is connected to its parent and uses the parent's populator. Disabling such a model stops its
    /// updates from the parent, and enabling it resumes them.
    bool usesParentsPopulator = false;
};

} // namespace Nuvo
