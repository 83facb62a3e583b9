#include "ui/navigation/navigation_link_widget.h"

#include "runtime/fields.h"
#include "ui/navigation/navigation_link.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Nuvo {

void NavigationLinkWidget::Setup(const ListRef&) {
    // Sets up a link without parameters here. The widget data may lack the key for the parameters, and
    // `UpdateNavigationLink` then never runs.
    if (!navigationLink->TakesParameters() && !AbstractWidgetPopulator::useDesignerData)
        navigationLink->FormatTargets(/*args=*/{});
    ObserveKey<&NavigationLinkWidget::UpdateNavigationLink>(navigationLinkParamsDataKey);
}

void NavigationLinkWidget::Describe(Fields<NavigationLinkWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &NavigationLinkWidget::navigationLinkParamsDataKey)
        .Add("link", &NavigationLinkWidget::navigationLink);
}

void NavigationLinkWidget::Wire(NavigationLinkWidget& widget) {
    widget.FindUnlessSet(widget.navigationLink);
}

void NavigationLinkWidget::UpdateNavigationLink() {
    if (AbstractWidgetPopulator::useDesignerData)
        return;
    const Value* args = widgetModel->Data().Find(navigationLinkParamsDataKey.keyAsString);
    navigationLink->FormatTargets(args ? args->TryAs<DictionaryRef>() : DictionaryRef());
}

} // namespace Nuvo
