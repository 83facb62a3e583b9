#pragma once

#include "engine/scene/component.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Opens the first views of a scene when it starts.
class PelloryUIBooter : public Component {
public:
    void LoadViews();
    /// Dismisses every view, not only its own.
    void ClearViews();

    static void Describe(Fields<PelloryUIBooter>& fields);

    std::vector<ViewLayerPair> viewsToBoot;

protected:
    void OnStart() override { LoadViews(); }
};

} // namespace Pellory
