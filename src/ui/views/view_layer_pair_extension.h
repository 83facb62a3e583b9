#pragma once

#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {

class ViewLayerPairExtension {
public:
    /// The address, the layer, then the arguments: what the "present_view" callback takes. An asset serves too.
    static ValueList ToViewParams(const ViewLayerPair& pair, const ValueList& args = {}) {
        const ValueList viewParams{pair.viewAddress, pair.layerName};
        for (const Value& argument : args)
            viewParams.Add(argument);
        return viewParams;
    }
};

} // namespace Nuvo
