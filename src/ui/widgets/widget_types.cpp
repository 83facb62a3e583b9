/*
 * Registers the widget types with a type registry through chained calls. Where a type has a `Wire`
 * function, it follows directly behind that type's `Add`; `CollectionWidget` is the exception, as
 * only its `Wire` is registered here.
 */
#include "ui/widgets/widget_types.h"

#include "engine/data/type_registry.h"
#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/collections/collection_widget.h"
#include "ui/widgets/collections/widget_data_sorter.h"
#include "ui/widgets/collections/widget_data_sorter_config.h"
#include "ui/widgets/on_enable_widget_populator.h"
#include "ui/widgets/widget_settings.h"

namespace Nuvo {

void RegisterWidgetTypes(TypeRegistry& registry) {
    registry.Add<WidgetModel>().Wire(&WidgetModel::Wire).Add<Widget>().Wire(&Widget::Wire).Add<WidgetSettings>();
    registry.Add<GenericWidgetPopulator>().Add<ChildWidgetPopulator>().Add<OnEnableWidgetPopulator>();
    registry.Wire(&CollectionWidget::Wire).Add<WidgetDataSorter>().Add<WidgetDataSorterConfig>();
}

} // namespace Nuvo
