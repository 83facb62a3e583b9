/*
 * Turns an address in the widget data into a child node, in two steps that can lie far apart. A
 * change of either key runs `UpdatePrefab`, which picks an address and requests its template. When
 * the load ends, `OnPrefabInstantiated` compares the address with `requestedAddress` and then
 * swaps the instance, turns to the fallback or drops the result. `currAddress` belongs to the
 * finished swap and `requestedAddress` to the newest request, so the two differ while a load is
 * running.
 */
#include "ui/widgets/collections/prefab_widget.h"

#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Nuvo {

void PrefabWidget::Setup(const ListRef&) {
    ObserveKey<&PrefabWidget::UpdatePrefab>(prefabDataKey);
    ObserveKey<&PrefabWidget::UpdatePrefab>(fallbackPrefabDataKey);
}

void PrefabWidget::Describe(Fields<PrefabWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &PrefabWidget::prefabDataKey)
        .Add("fallbackKey", &PrefabWidget::fallbackPrefabDataKey)
        .Add("shareModel", &PrefabWidget::shareWidgetModelWithPrefab)
        .Add("onAdded", &PrefabWidget::onAdded)
        .Add("onWillRemove", &PrefabWidget::onWillRemove);
}

void PrefabWidget::OnCreate() {
    // This loop spares no child, so it must run before an instance is added to this node.
    for (const Ref<SceneNode>& placeholder : Node().Children())
        placeholder->Destroy();
    Widget::OnCreate();
}

void PrefabWidget::OnDestroy() {
    DestroyCurrentInstance(/*notifyObservers=*/false);
}

void PrefabWidget::UpdatePrefab() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"PrefabWidget", prefabDataKey);
    if (!value)
        return;
    if (const auto address = value->AsOrDefault<std::string>(); !address.empty())
        return InstantiatePrefab(address, /*fallbackEnabled=*/true);
    LogProblem("PrefabWidget", "value of new prefab name is null or empty");
    LoadFallbackPrefab();
}

// Reached when the main address is empty or its load has failed. Without a fallback key, the
// current instance stays.
void PrefabWidget::LoadFallbackPrefab() {
    if (fallbackPrefabDataKey.IsEmpty())
        return;
    const auto address = widgetModel->Item(fallbackPrefabDataKey.keyAsString).AsOrDefault<std::string>();
    if (address.empty())
        LogProblem("PrefabWidget", "value of fallback prefab name is null or empty");
    else
        InstantiatePrefab(address, /*fallbackEnabled=*/false);
}

void PrefabWidget::InstantiatePrefab(const std::string& address, bool fallbackEnabled) {
    // Must be compared before the assignment below. Example: "A" is shown and "B" is loading when
    // the data returns to "A". The request becomes "A", nothing is loaded, and "B" is destroyed on
    // arrival.
    const bool isAlreadyRequested = address == requestedAddress;
    // This also makes the widget ignore another template that is still loading.
    requestedAddress = address;
    if (isAlreadyRequested || address == currAddress)
        return;
    const auto onLoaded = [this, address, fallbackEnabled](Handle<SceneNode> instance) {
        OnPrefabInstantiated(instance, address, fallbackEnabled);
    };
    if (const Ref<AbstractWidgetAssetProvider> provider = GetAssetProvider())
        provider->Instantiate(address, /*releaseOnDestroy=*/true, {this, onLoaded}, &Node());
}

void PrefabWidget::OnPrefabInstantiated(const Handle<SceneNode>& instance, const std::string& address,
                                        bool fallbackEnabled) {
    if (IsDestroyed() || address != requestedAddress) {
        if (instance)
            instance->Destroy();
    } else if (!instance && fallbackEnabled) {
        // The fallback is requested with `fallbackEnabled` false, so its own failure ends in the
        // branch below instead of coming back here.
        LoadFallbackPrefab();
    } else {
        // If the fallback has failed to load, `instance` is null, and the widget becomes empty.
        DestroyCurrentInstance(/*notifyObservers=*/true);
        prefabInstance = instance;
        // Must follow `DestroyCurrentInstance`, which clears `currAddress`.
        currAddress = address;
        // Comes before `onAdded`, so that listeners receive an instance that is already connected
        // to its data.
        ConnectInstanceToWidgetModel();
        onAdded.Invoke(instance);
    }
}

void PrefabWidget::ConnectInstanceToWidgetModel() {
    if (!shareWidgetModelWithPrefab || !prefabInstance)
        return;
    if (const Handle<WidgetModel> model = prefabInstance->GetComponent<WidgetModel>())
        model->SetParent(widgetModel);
    else
        LogProblem("PrefabWidget", "prefab instance does not have widget model");
}

void PrefabWidget::DestroyCurrentInstance(bool notifyObservers) {
    currAddress.clear();
    // The member is emptied before the listeners run, so `prefabInstance` no longer refers to the
    // node that is being removed.
    const Handle<SceneNode> instance = std::exchange(prefabInstance, nullptr);
    if (!instance)
        return;
    if (const Handle<WidgetModel> model = instance->GetComponent<WidgetModel>())
        model->OnWidgetDestroy();
    // By calling the second argument of `onWillRemove`, a listener keeps the instance, and must destroy it later. The
    // flag is a shared pointer, because the callback may run after this function has returned.
    const auto isLeftToListener = std::make_shared<bool>(false);
    if (notifyObservers)
        onWillRemove.InvokeAndLogErrors(instance, [isLeftToListener] { *isLeftToListener = true; });
    if (!*isLeftToListener && instance)
        instance->Destroy();
}

} // namespace Nuvo
