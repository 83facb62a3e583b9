#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The progression that has reached its maximum: `Talent` stands for the rank, and `Star` for the tier.
NAMED_ENUM(RazezeMaxedAttributeType, Talent, Level, Star);

/// Tells the player that a hero has reached the highest rank, level or tier.
class RazezeMaxedAttributePopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(RazezeMaxedAttributeType type) { return {type}; }

    static void Describe(Fields<RazezeMaxedAttributePopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;

private:
    LocalizedString descriptionTextFormat = "You've reached the max {0}";
    /// Maps each type to the name that players see. A type that is missing here is shown with the name of its
    /// enumerator.
    Dictionary<RazezeMaxedAttributeType, LocalizedString> localizations;
};

} // namespace Pellory
