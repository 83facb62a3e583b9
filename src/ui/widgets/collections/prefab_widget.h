#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// A slot for one instance of the template whose address is in the data. The old instance stays until
/// the new one has arrived. Whatever data puts under the slot is a placeholder, and is destroyed.
class PrefabWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<PrefabWidget>& fields);

    WidgetDataKey prefabDataKey;
    /// Of the address to show when the other is empty or fails to load.
    WidgetDataKey fallbackPrefabDataKey;
    /// Makes the instance's model a child of this widget's.
    bool shareWidgetModelWithPrefab = false;
    /// With null when even the fallback failed.
    SceneEvent<Handle<SceneNode>> onAdded{this};
    /// A listener that calls the action takes the instance over, and must destroy it itself.
    SceneEvent<Handle<SceneNode>, Callback<>> onWillRemove{this};

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void UpdatePrefab();
    void LoadFallbackPrefab();
    void InstantiatePrefab(const std::string& address, bool fallbackEnabled);
    void OnPrefabInstantiated(const Handle<SceneNode>& instance, const std::string& address, bool fallbackEnabled);
    void SetParentForChildPrefabWidgetModelIfNeeded();
    void DestroyManagedPrefab(bool notifyObservers);

    Handle<SceneNode> prefabInstance;
    std::string currAddress;
    /// The last one asked for. Loads of any other are discarded.
    std::string pendingAddress;
};

} // namespace Nuvo
