#pragma once

#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Tells who wants to start a rally that it takes research, and leads to the list of it.
class RallyLockedAlert {
public:
    static void Show(const ViewLayerPair& researchList);
};

} // namespace Pellory
