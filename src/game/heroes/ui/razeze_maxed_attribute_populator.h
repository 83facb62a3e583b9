#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The progression that is complete: a rank, a level or a tier.
NAMED_ENUM(RazezeMaxedAttributeType, Talent, Level, Star);

/// Says that a hero cannot improve any further in one way.
class RazezeMaxedAttributePopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(RazezeMaxedAttributeType type) { return {type}; }

    static void Describe(Fields<RazezeMaxedAttributePopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;

private:
    LocalizedString descriptionTextFormat = "You've reached the max {0}";
    /// The names that players know; by default the type's own.
    Dictionary<RazezeMaxedAttributeType, LocalizedString> localizations;
};

} // namespace Pellory
