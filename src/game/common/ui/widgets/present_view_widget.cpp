#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/widget.h"

namespace Pellory {
namespace {

/// Opens a view when a button calls `OnPresentView`. The widget data contains the view's arguments, and says whether
/// the view may be opened.
class PresentViewWidget : public Widget {
public:
    /// Opens the view if the widget data has the value true under the key `enableDataKey`. Throws if this value is
    /// missing or isn't a bool, or if the view's arguments are missing.
    void OnPresentView();

    static void Describe(Fields<PresentViewWidget>& fields);

private:
    Ref<ViewLayerPairAsset> destination;
    WidgetDataKey enableDataKey;
    WidgetDataKey linkArgumentsDataKey;
};

} // namespace

void PresentViewWidget::OnPresentView() {
    if (!destination || !widgetModel->Item(enableDataKey.keyAsString).As<bool>())
        return;
    const Value arguments = widgetModel->Item(linkArgumentsDataKey.keyAsString);
    ViewManager::Instance().PresentView(*destination, arguments.AsOrDefault<ListRef>());
}

void PresentViewWidget::Describe(Fields<PresentViewWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("destination", &PresentViewWidget::destination)
        .Add("enableKey", &PresentViewWidget::enableDataKey)
        .Add("args", &PresentViewWidget::linkArgumentsDataKey);
}

const Registration presentViewWidget([](TypeRegistry& types) {
    types.Add<PresentViewWidget>().Method("OnPresentView", &PresentViewWidget::OnPresentView);
});

} // namespace Pellory
