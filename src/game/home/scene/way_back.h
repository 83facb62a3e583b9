#pragma once

#include "engine/scene/component.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// A view that stands beneath a focused room's screens. Whoever has closed those, with the back key too, is led home.
class WayBack : public Component {
public:
    void Show();
    void Hide();

    static void Describe(Fields<WayBack>& fields);

private:
    ViewLayerPair view;
    std::optional<ViewHash> shown;
};

} // namespace Pellory
