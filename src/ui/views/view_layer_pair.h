#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

/// A view and the layer that it opens on.
struct ViewLayerPair {
    std::string viewAddress;
    std::string layerName;

    static void Describe(Fields<ViewLayerPair>& fields);
};

/// A pair that data can share.
struct ViewLayerPairAsset : Asset {
    ViewLayerPair viewLayerPair;

    const std::string& ViewAddress() const { return viewLayerPair.viewAddress; }
    const std::string& LayerName() const { return viewLayerPair.layerName; }
    operator const ViewLayerPair&() const { return viewLayerPair; }

    static void Describe(Fields<ViewLayerPairAsset>& fields);
};

} // namespace Nuvo
