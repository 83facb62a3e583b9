#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

/// The address of a view, and the name of the layer in which it opens.
struct ViewLayerPair {
    std::string viewAddress;
    std::string layerName;

    static void Describe(Fields<ViewLayerPair>& fields);
};

/// A `ViewLayerPair` as an asset, so that several data files can refer to it.
struct ViewLayerPairAsset : Asset {
    ViewLayerPair viewLayerPair;

    const std::string& ViewAddress() const { return viewLayerPair.viewAddress; }
    const std::string& LayerName() const { return viewLayerPair.layerName; }
    operator const ViewLayerPair&() const { return viewLayerPair; }

    static void Describe(Fields<ViewLayerPairAsset>& fields);
};

} // namespace Nuvo
