#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Shows one instance of the template whose address is in the widget data. When the address changes, the old instance
/// stays until the new one is loaded. Child nodes that the XML adds are only placeholders, which are destroyed when the
/// widget is created.
class PrefabWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<PrefabWidget>& fields);

    WidgetDataKey prefabDataKey;
    /// The key of a second template address. It is used if the first address is empty or fails to load.
    WidgetDataKey fallbackPrefabDataKey;
    /// Whether the instance receives its data from this widget's model.
    bool shareWidgetModelWithPrefab = false;
    /// Invoked with the new instance after it was added, or with null if the template under `fallbackPrefabDataKey` has
    /// failed to load.
    SceneEvent<Handle<SceneNode>> onAdded{this};
    /// Invoked with the old instance before it is replaced. If a listener calls the second argument, the instance is
    /// not destroyed. The listener must then destroy it later.
    SceneEvent<Handle<SceneNode>, Callback<>> onWillRemove{this};

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void UpdatePrefab();
    void LoadFallbackPrefab();
    void InstantiatePrefab(const std::string& address, bool fallbackEnabled);
    void OnPrefabInstantiated(const Handle<SceneNode>& instance, const std::string& address, bool fallbackEnabled);
    void ConnectInstanceToWidgetModel();
    void DestroyCurrentInstance(bool notifyObservers);

    Handle<SceneNode> prefabInstance;
    std::string currAddress;
    /// The address of the template that was requested last. If an earlier request is completed after that, its instance
    /// is destroyed.
    std::string requestedAddress;
};

} // namespace Nuvo
