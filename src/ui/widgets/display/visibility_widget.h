#pragma once

#include "ui/widgets/display/enable_widget.h"

namespace Nuvo {

/// Shows its target while a condition is true. In the XML of views, the attribute `if` adds this widget.
///
/// A missing key counts as false, and so do null and an empty text, list or dictionary. Any comparison with them is
/// false, too. In contrast, `EnableWidget` needs a value of the right type.
class VisibilityWidget final : public AbstractEnableWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<VisibilityWidget>& fields);

protected:
    void OnEnable() override;

private:
    bool HasData() const;
    bool IsConditionMet() const;
    void HideIfConditionFails(const Dictionary<std::string, Value>& changes);
    void UpdateTarget();

    WidgetConditionDataKey condition;
    /// An optional second key. The target is also hidden while the value of this key equals the value of the key in
    /// `condition`.
    WidgetDataKey keyToDifferFrom;
};

} // namespace Nuvo
