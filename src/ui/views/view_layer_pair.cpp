/*
 * Describes the plain pair and the asset under the same keys, "view" and "layer".
 */
#include "ui/views/view_layer_pair.h"

#include "runtime/fields.h"

namespace Nuvo {

void ViewLayerPair::Describe(Fields<ViewLayerPair>& fields) {
    fields.Add("view", &ViewLayerPair::viewAddress).Add("layer", &ViewLayerPair::layerName);
}

void ViewLayerPairAsset::Describe(Fields<ViewLayerPairAsset>& fields) {
    using Self = ViewLayerPairAsset;
    // The strings lie inside `viewLayerPair`, so accessors take the place of the member pointers
    // used above.
    fields.Property("view", &Self::ViewAddress, [](Self& self, std::string to) { self.viewLayerPair.viewAddress = to; })
        .Property("layer", &Self::LayerName, [](Self& self, std::string to) { self.viewLayerPair.layerName = to; });
}

} // namespace Nuvo
