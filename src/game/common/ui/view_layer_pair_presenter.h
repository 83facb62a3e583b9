#pragma once

#include "engine/scene/component.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Lets a control open a view without a populator: `onClick="@self.PresentViewLayerPair"`.
class ViewLayerPairPresenter : public Component {
public:
    /// While the feature is folded, it shows what that waits for instead.
    void PresentViewLayerPair();

    static void Describe(Fields<ViewLayerPairPresenter>& fields);

private:
    /// Takes precedence.
    Ref<ViewLayerPairAsset> viewPairAssetToPresent;
    std::optional<ViewLayerPair> viewPairToPresent;
    std::string unfoldingStep;
};

} // namespace Pellory
