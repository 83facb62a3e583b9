#pragma once

#include "engine/scene/component.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Opens the views of `viewsToBoot` when its scene starts.
class PelloryUIBooter : public Component {
public:
    void LoadViews();
    /// Dismisses all views, not only those of `viewsToBoot`.
    void ClearViews();

    static void Describe(Fields<PelloryUIBooter>& fields);

    std::vector<ViewLayerPair> viewsToBoot;

protected:
    void OnStart() override { LoadViews(); }
};

} // namespace Pellory
