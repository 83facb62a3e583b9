/*
 * Opens a configured view, unless the feature it belongs to is still locked. The fields are filled
 * through `Describe`, and the registration makes the method callable by name.
 */
#include "game/common/ui/view_layer_pair_presenter.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ViewLayerPairPresenter::PresentViewLayerPair() {
    // Locks can only be checked once all three stores exist. Before that, or without an
    // `unfoldingStep`, the view opens unchecked.
    const bool isGameRunning =
        ConfigStore::TryInstance() && TechTreeStore::TryInstance() && UnfoldingStore::TryInstance();
    const bool canBeLocked = isGameRunning && !unfoldingStep.empty();
    // If the feature is still locked, its view doesn't open. Usually, the player sees an explanation instead.
    if (canBeLocked && UIUnfoldingService::DisplayViewIfNotUnfolded(unfoldingStep))
        return;
    // The asset takes precedence over the pair. If neither is set, nothing opens.
    if (viewPairAssetToPresent)
        ViewManager::Instance().PresentView(*viewPairAssetToPresent);
    else if (viewPairToPresent)
        ViewManager::Instance().PresentView(*viewPairToPresent);
}

void ViewLayerPairPresenter::Describe(Fields<ViewLayerPairPresenter>& fields) {
    fields.Add("asset", &ViewLayerPairPresenter::viewPairAssetToPresent)
        .Add("pair", &ViewLayerPairPresenter::viewPairToPresent)
        .Add("unfoldingStep", &ViewLayerPairPresenter::unfoldingStep);
}

const Registration viewLayerPairPresenter([](TypeRegistry& types) {
    // Controls refer to the method by this string, so it must stay the same if the method is
    // renamed.
    types.Add<ViewLayerPairPresenter>().Method("PresentViewLayerPair", &ViewLayerPairPresenter::PresentViewLayerPair);
});

} // namespace Pellory
