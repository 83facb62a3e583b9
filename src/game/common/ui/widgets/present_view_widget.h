#pragma once

#include "ui/views/view_layer_pair.h"
#include "ui/widgets/widget.h"

namespace Pellory {

/// Lets a control open a view with arguments from the widget data, while a flag there allows it.
class PresentViewWidget : public Widget {
public:
    /// Throws when a key is missing, or the flag is no truth value.
    void OnPresentView();

    static void Describe(Fields<PresentViewWidget>& fields);

private:
    Ref<ViewLayerPairAsset> destination;
    WidgetDataKey enableDataKey;
    WidgetDataKey linkArgumentsDataKey;
};

} // namespace Pellory
