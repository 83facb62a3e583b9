#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Shows its node only while a view is one of the `UpcomingViews`.
class UpcomingViewWidget final : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<UpcomingViewWidget>& fields);

private:
    const std::string& ViewAddress() const { return viewAddress; }
    void SetViewAddress(std::string address);
    void OnViewParams(const Value& viewParams);

    std::string viewAddress;
    /// Instead of an address: the key of view parameters, which begin with one.
    WidgetDataKey viewParamsKey;
};

} // namespace Nuvo
