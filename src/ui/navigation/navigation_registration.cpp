/*
 * Adds the navigation components to a type registry. The two link types also get their `Wire`
 * functions, and `NavigationLink` offers its click handler as a method that can be found by name.
 */
#include "ui/navigation/navigation_registration.h"

#include "engine/data/type_registry.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"
#include "ui/navigation/navigation_link_widget.h"
#include "ui/navigation/navigation_pointer_animator.h"

namespace Nuvo {

void RegisterNavigationTypes(TypeRegistry& registry) {
    registry.Add<NavigationController>().Add<NavigationPointerAnimator>();
    registry.Add<NavigationLink>().Wire(&NavigationLink::Wire).Method("OnLinkClicked", &NavigationLink::OnLinkClicked);
    registry.Add<NavigationLinkWidget>().Wire(&NavigationLinkWidget::Wire);
}

} // namespace Nuvo
