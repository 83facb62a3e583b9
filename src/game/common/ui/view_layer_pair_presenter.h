#pragma once

#include "engine/scene/component.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Lets a control open a view without a populator: `onClick="@self.PresentViewLayerPair"`.
class ViewLayerPairPresenter : public Component {
public:
    /// Opens the view. If the feature `unfoldingStep` is still locked, calls
    /// `UIUnfoldingService::DisplayUnfoldingPrereqView` instead.
    void PresentViewLayerPair();

    static void Describe(Fields<ViewLayerPairPresenter>& fields);

private:
    /// The view to open. If this is null, `viewPairToPresent` is opened.
    Ref<ViewLayerPairAsset> viewPairAssetToPresent;
    std::optional<ViewLayerPair> viewPairToPresent;
    std::string unfoldingStep;
};

} // namespace Pellory
