/*
 * Activates or deactivates its own node, depending on whether a view address is in UpcomingViews.
 * The address comes from a fixed field or from the first entry of a list in the widget data. Setup
 * applies the fixed address first, and each notification for the key then overrides that result.
 */
#include "ui/widgets/display/upcoming_view_widget.h"

#include "runtime/fields.h"
#include "ui/views/upcoming_views.h"

namespace Nuvo {

void UpcomingViewWidget::Setup(const ValueList&) {
    Node().SetActive(UpcomingViews::Contains(viewAddress));
    ObserveKey<&UpcomingViewWidget::OnViewParams>(viewParamsKey);
}

void UpcomingViewWidget::SetViewAddress(std::string address) {
    // Fails early for a misspelt address, which would otherwise just give the node the wrong
    // visibility. An empty address is allowed, because the key can be used instead.
    if (!address.empty() && !UpcomingViews::IsKnown(address))
        throw ArgumentError("'" + address + "' has no file, and is not among the upcoming views");
    viewAddress = std::move(address);
}

void UpcomingViewWidget::OnViewParams(const Value& viewParams) {
    const std::optional<ValueList> list = viewParams.TryAs<ValueList>();
    // The order of the tests matters: Get(0) is reached only for a list with an entry. Null,
    // another type or an empty list hides the node.
    Node().SetActive(list && !list->IsEmpty() && UpcomingViews::Contains(list->Get(0).AsOr<std::string>()));
}

void UpcomingViewWidget::Describe(Fields<UpcomingViewWidget>& fields) {
    using Self = UpcomingViewWidget;
    // The view is a property and not a plain field, so that its value goes through the check in
    // SetViewAddress.
    fields.Inherit<Widget>()
        .Property("view", &Self::ViewAddress, &Self::SetViewAddress)
        .Add("key", &Self::viewParamsKey);
}

} // namespace Nuvo
