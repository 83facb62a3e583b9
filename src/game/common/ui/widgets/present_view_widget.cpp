#include "game/common/ui/widgets/present_view_widget.h"

#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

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

} // namespace Pellory
