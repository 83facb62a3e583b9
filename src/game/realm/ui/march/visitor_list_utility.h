#pragma once

#include "runtime/value.h"

namespace Pellory {

struct March;

/// What the rows of visiting marches share.
class VisitorListUtility {
public:
    static constexpr const char* MARCH_ICON_ADDRESS = "UI/Images/Realm/icon_marching";
    static constexpr const char* IDLE_ICON_ADDRESS = "";
    static constexpr const char* DRAMA_ICON_ADDRESS = "UI/Images/Encounter/icon_pvp";
    static constexpr const char* COLLAB_ICON_ADDRESS = "UI/Images/Encounter/icon_collab";
    static constexpr const char* GATHER_ICON_ADDRESS = "UI/Images/Shared/Icons/icon_carry";

    /// The player's own come first, and then by arrival.
    static int MarchCompare(const March& first, const March& second);
    /// Writes "razeze_state_text" and "razeze_state_icon_address".
    static void PopulateMarchStateData(const March& march, const ValueDictionary& row);
};

} // namespace Pellory
