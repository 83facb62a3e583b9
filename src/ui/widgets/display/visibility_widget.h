#pragma once

#include "ui/widgets/display/enable_widget.h"

namespace Nuvo {

/// The kit's `if`. An `EnableWidget` leaves its target alone until its key arrives, and fails when the key goes;
/// here a missing key is false, and no comparison holds of it. Null and an empty text, list or dictionary are as good
/// as missing.
class VisibilityWidget final : public AbstractEnableWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<VisibilityWidget>& fields);

protected:
    void OnEnable() override;

private:
    bool HasData() const;
    bool IsMet() const;
    void HideInTime(const Dictionary<std::string, Value>& changes);
    void UpdateTarget();

    WidgetConditionDataKey condition;
    /// Hidden also while the value is the same as that of this key, unless it is empty.
    WidgetDataKey differsFrom;
};

} // namespace Nuvo
