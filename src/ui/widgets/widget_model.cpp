#include "ui/widgets/widget_model.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/widget_event.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

WidgetModel::WidgetModel() {
    observableWidgetData.ReplaceBackingDictionary(data);
}

Value WidgetModel::Item(std::string_view key) const {
    const Value* value = data.Find(key);
    if (!value)
        throw KeyNotFoundError(Format("{0}'s WidgetModel data does not contain {1}", Name(), key));
    return *value;
}

Value WidgetModel::TraverseTree(const WidgetDataPath& path, const std::optional<DictionaryRef>& target) const {
    return WidgetUtils::TraverseTree(target.value_or(data), path, Node());
}

std::optional<ListRef> WidgetModel::GetList(const WidgetDataPath& path) const {
    return TraverseTree(path).TryAs<ListRef>();
}

std::optional<DictionaryRef> WidgetModel::GetDictionary(const WidgetDataPath& path,
                                                        const std::optional<DictionaryRef>& target) const {
    return TraverseTree(path, target).TryAs<DictionaryRef>();
}

void WidgetModel::UpdateData(const DictionaryRef& newData) {
    if (preserveMissingKeys) {
        const DictionaryRef merged = data.Clone();
        for (const auto& [key, value] : newData)
            merged.Set(key, value);
        data = merged;
    } else {
        data = newData;
    }
    observableWidgetData.ReplaceBackingDictionary(data);
    // If the data was empty before and still is, `ReplaceBackingDictionary` notifies nobody. But at the first update, a
    // widget that must be hidden without data may still be visible. Notifying it twice does no harm.
    if (data.IsEmpty())
        observableWidgetData.NotifyObservers();
}

void WidgetModel::AddObserverOnKey(std::string_view key, const KeyObserver& callback) {
    observableWidgetData.ObserveKey(key, callback);
    if (populator && ContainsKey(key))
        callback(Value(), Item(key));
}

void WidgetModel::RemoveObservationOnKey(std::string_view key, const KeyObserver& callback) {
    observableWidgetData.RemoveObservationOnKey(key, callback);
}

void WidgetModel::SetPopulator(Handle<AbstractWidgetPopulator> value) {
    populator = std::move(value);
    if (populator)
        populatorResource.SupplyResource(populator);
    else
        populatorResource.ClearResource();
}

void WidgetModel::AddWidgetEventListener(const Ref<WidgetEventListener>& listener) {
    populatorResource.RequestResource(
        [listener](Handle<AbstractWidgetPopulator> supplied) { supplied->AddWidgetEventListener(listener); });
}

void WidgetModel::RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener) {
    populatorResource.RequestResource(
        [listener](Handle<AbstractWidgetPopulator> supplied) { supplied->RemoveWidgetEventListener(listener); });
}

void WidgetModel::SetParent(Handle<WidgetModel> parent) {
    if (parent == this)
        throw ArgumentError(Node().Path() + ": a widget model cannot be its own parent");
    LeaveParent();
    if (parent)
        JoinParent(*parent);
    SetRoot(parent ? parent->root : this);
}

void WidgetModel::ListenTo(Handle<WidgetModel> parent, WidgetDataPath path) {
    listenPath = std::move(path);
    SetParent(std::move(parent));
}

void WidgetModel::StopListening() {
    ListenTo(/*parent=*/nullptr, /*path=*/{});
}

void WidgetModel::OnWidgetDestroy() {
    StopListening();
}

WidgetModel& WidgetModel::GetRootWidgetModel() {
    return parentWidgetModel ? parentWidgetModel->GetRootWidgetModel() : *this;
}

void WidgetModel::Describe(Fields<WidgetModel>& fields) {
    fields.Add("parent", &WidgetModel::parentWidgetModel)
        .Add("path", &WidgetModel::listenPath)
        .Add("key", &WidgetModel::listenKey)
        .Add("populator", &WidgetModel::populator)
        .Add("preserveMissingKeys", &WidgetModel::preserveMissingKeys);
}

void WidgetModel::Wire(WidgetModel& model) {
    // In XML, the populator on this node can name another model as the one that it fills.
    const Handle<AbstractWidgetPopulator> populatorOnNode = model.GetComponent<AbstractWidgetPopulator>();
    const bool belongsToOtherModel =
        populatorOnNode && populatorOnNode->widgetModel && populatorOnNode->widgetModel != &model;
    if (!model.populator && !belongsToOtherModel)
        model.populator = populatorOnNode;

    // A `ChildWidgetPopulator` adds its own data to that of the parent.
    const bool listensToParent =
        !model.listenKey.empty() || model.listenPath.Count() > 0 || model.populator.Is<ChildWidgetPopulator>();
    const Handle<SceneNode> parentNode = model.Node().Parent();
    if (listensToParent && parentNode && !model.parentWidgetModel)
        model.parentWidgetModel = parentNode->GetComponentInParent<WidgetModel>(Inactive::Include);
}

void WidgetModel::OnCreate() {
    if (!isConnectedToParent) {
        // Some models are connected before this, such as those of items that were added to a hidden list. This one is
        // only connected to its parent, if any, once the parent has data. Until then, the parent counts as the root,
        // which is the model at the top of the tree.
        AwaitParentData();
        SetRoot(parentWidgetModel ? parentWidgetModel : this);
    }
    const Handle<AbstractWidgetPopulator> inherited = FindInheritedPopulator();
    // A list cell can lose its populator while it isn't in use, but the models inside the cell keep it. Then only
    // `usesParentsPopulator` shows that it isn't their own.
    const bool hasOwnPopulator = populator && populator != inherited && !usesParentsPopulator;
    if (hasOwnPopulator)
        populator->AddWidgetModel(this);
    SetPopulator(populator ? populator : inherited);
}

void WidgetModel::OnStart() {
    // Checks whether the parent already has data. If this node was activated late, it has missed the parent's
    // notification.
    ConnectIfParentHasData();
}

void WidgetModel::OnEnable() {
    if (usesParentsPopulator && parentWidgetModel)
        parentWidgetModel->AddChild(*this);
}

void WidgetModel::OnDisable() {
    if (usesParentsPopulator && parentWidgetModel)
        parentWidgetModel->RemoveChild(*this);
}

void WidgetModel::OnDestroy() {
    OnWidgetDestroy();
}

void WidgetModel::DropReferences() {
    data = DictionaryRef();
    // Ends the transaction with `fake`, so that no widget is notified of the change.
    observableWidgetData.BeginTransaction();
    observableWidgetData.ReplaceBackingDictionary(data);
    observableWidgetData.CommitTransaction(/*fake=*/true);
}

Handle<AbstractWidgetPopulator> WidgetModel::FindInheritedPopulator() const {
    if (!parentWidgetModel)
        return nullptr;
    return parentWidgetModel->populator ? parentWidgetModel->populator : parentWidgetModel->FindInheritedPopulator();
}

void WidgetModel::AwaitParentData() {
    if (parentWidgetModel == this) {
        Logging::LogError("{0}[WidgetModel]-This Widget Model references itself as a widget! Please remove it, this "
                          "would have looped forever!",
                          Node().Path());
        parentWidgetModel = nullptr;
        listenKey.clear();
    } else if (parentWidgetModel) {
        parentWidgetModel->AddObserver({this, &WidgetModel::ConnectIfParentHasData});
    }
}

void WidgetModel::ConnectIfParentHasData() {
    // Connects this model to its parent as soon as the parent has data. The parent's first transaction does not count,
    // because its constructor causes it.
    if (!isConnectedToParent && parentWidgetModel && parentWidgetModel->observableWidgetData.TransactionCount() > 1)
        SetParent(parentWidgetModel);
}

void WidgetModel::LeaveParent() {
    if (parentWidgetModel) {
        // A model that isn't connected yet may still be waiting for its parent's data.
        if (!isConnectedToParent)
            parentWidgetModel->RemoveObserver({this, &WidgetModel::ConnectIfParentHasData});
        parentWidgetModel->RemoveChild(*this);
        // Doesn't test `usesParentsPopulator`, because `OnCreate` can give this model the populator of its parent
        // without setting that flag.
        if (populator == parentWidgetModel->populator)
            SetPopulator(nullptr);
    }
    parentWidgetModel = nullptr;
    isConnectedToParent = false;
    usesParentsPopulator = false;
}

void WidgetModel::JoinParent(WidgetModel& parent) {
    parentWidgetModel = &parent;
    isConnectedToParent = true;
    if (!populator)
        SetPopulator(parent.populator);
    usesParentsPopulator = populator == parent.populator;
    parent.AddChild(*this);
}

void WidgetModel::AddChild(WidgetModel& child) {
    if (!childModels.Add(&child))
        return;
    AddObserver({&child, &WidgetModel::OnParentDirty});
    // If this model has a path into its parent's data, but no parent, it is a list cell that isn't in use. It still has
    // the data that it showed last.
    const bool isThisUnusedCell = !parentWidgetModel && listenPath.Count() > 0;
    if (!isThisUnusedCell)
        child.OnParentDirty();
}

void WidgetModel::RemoveChild(WidgetModel& child) {
    if (childModels.Remove(&child))
        RemoveObserver({&child, &WidgetModel::OnParentDirty});
}

void WidgetModel::SetRoot(const Handle<WidgetModel>& newRoot) {
    if (root == newRoot)
        return;
    root = newRoot;
    rootChanged.NotifyObserversSafe(root);
    for (const Handle<WidgetModel>& child : childModels.ToVector()) {
        if (child)
            child->SetRoot(root);
    }
}

void WidgetModel::OnParentDirty() {
    if (!parentWidgetModel)
        return;
    RunAndLogErrors(this, [&] {
        const DictionaryRef parentData = GetDictionaryFromParent().value_or(DictionaryRef());
        // `usesParentsPopulator` can be outdated, because the parent may have received its populator later. So this
        // compares the populators, too.
        const bool isParentsPopulator = usesParentsPopulator || populator == parentWidgetModel->populator;
        const auto ownPopulator = isParentsPopulator ? nullptr : populator.As<ChildWidgetPopulator>();
        // The model's own populator adds its data to the parent's before it updates this model.
        if (ownPopulator)
            ownPopulator->OnBaseDictionaryChangeFromParent(parentData);
        else
            UpdateData(parentData);
    });
}

std::optional<DictionaryRef> WidgetModel::GetDictionaryFromParent() const {
    if (parentWidgetModel->data.IsEmpty())
        return std::nullopt;
    const std::optional<DictionaryRef> dictionaryAtPath = GetDictionary(listenPath, parentWidgetModel->data);
    if (!dictionaryAtPath || listenKey.empty())
        return dictionaryAtPath;
    const Value* value = dictionaryAtPath->Find(listenKey);
    if (!value) {
        if (IsActiveAndEnabled())
            LogUnreadableKey("Key Not Found in parent!");
        // The model then shows the dictionary that should have contained the key.
        return dictionaryAtPath;
    }
    // Null is an error only while this node is visible, because views hide nodes whose value is null.
    if (!value->IsDictionary() && (!value->IsNull() || IsActiveAndEnabled()))
        LogUnreadableKey("Value is not a dictionary (Needs to be {/})!");
    return value->TryAs<DictionaryRef>();
}

void WidgetModel::LogUnreadableKey(std::string_view reason) const {
    Logging::LogError("{0}[Widget] Attempting to read parent model {1} for listen key {2}. {3}", Node().Path(),
                      parentWidgetModel->Name(), listenKey, reason);
}

} // namespace Nuvo
