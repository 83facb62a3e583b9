#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/widget.h"

namespace Pellory {
namespace {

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

} // namespace

void PresentViewWidget::OnPresentView() {
    if (!destination || !widgetModel->Item(enableDataKey.keyAsString).As<bool>())
        return;
    const Value arguments = widgetModel->Item(linkArgumentsDataKey.keyAsString);
    ViewManager::Instance().PresentView(*destination, arguments.AsOr<ValueList>());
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
