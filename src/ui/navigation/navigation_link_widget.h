#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

class NavigationLink;

/// Passes parameters from the widget data to a `NavigationLink`.
class NavigationLinkWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<NavigationLinkWidget>& fields);
    static void Wire(NavigationLinkWidget& widget);

private:
    void UpdateNavigationLink();

    WidgetDataKey navigationLinkParamsDataKey = "navigation_link_params";
    Handle<NavigationLink> navigationLink;
};

} // namespace Nuvo
