#pragma once

#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {

class ViewLayerPairExtension {
public:
    /// Returns the arguments for the callback "present_view": the address, the layer, and then `args`. `pair` may also
    /// be a `ViewLayerPairAsset`.
    static ListRef ToViewParams(const ViewLayerPair& pair, const ListRef& args = {}) {
        const ListRef viewParams{pair.viewAddress, pair.layerName};
        for (const Value& argument : args)
            viewParams.Add(argument);
        return viewParams;
    }
};

} // namespace Nuvo
