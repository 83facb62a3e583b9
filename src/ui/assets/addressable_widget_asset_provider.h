#pragma once

#include "runtime/hash_set.h"
#include "ui/assets/operation_handle.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Nuvo {

/// Loads assets for widgets through `AssetManager`. It also lists the unfinished operations, so that a scene can wait
/// for them.
class AddressableWidgetAssetProvider final : public AbstractWidgetAssetProvider {
public:
    using AbstractWidgetAssetProvider::Instantiate;
    using AbstractWidgetAssetProvider::LoadAssetWithContext;

    void LoadAssetWithContext(const Object& context, const std::string& assetName, const WantedType& type,
                              Completion<void(Ref<Object>)> callback) override;
    void Instantiate(const std::string& assetName, bool releaseOnDestroy, Completion<void(Handle<SceneNode>)> callback,
                     Handle<SceneNode> parent, Keep keep = Keep::Local) override;
    void ReleaseAssetsWithContext(const Object& context) override;

    /// The unfinished operations, in the order of their start.
    std::vector<Ref<IOperationHandle>> GetActiveOperations() const { return activeOperations.ToVector(); }

    static void Describe(Fields<AddressableWidgetAssetProvider>&) {}

private:
    void AddOperation(Ref<AssetOperation> request);
    void RemoveOperation(const Ref<IOperationHandle>& operation) { activeOperations.Remove(operation); }

    HashSet<Ref<IOperationHandle>> activeOperations;
};

} // namespace Nuvo
