#pragma once

#include "engine/assets/asset.h"
#include "runtime/callback.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The question that is asked before a march breaks the player's shield.
struct MarchDisplaySetting : Asset {
    enum class ShieldBreakType { DRAMA, DEFEND, SCOUT };

    std::string title = "Break Shield?";
    std::string dramaMessage =
        "Causing drama while shielded will break your shield! Are you sure you want to continue?";
    std::string defendMessage = "Defending while shielded will break your shield! Are you sure you want to continue?";
    std::string scoutMessage = "Scouting while shielded will break your shield! Are you sure you want to continue?";
    std::string confirmText = "Continue";

    /// Without a shield it goes ahead at once.
    void ConfirmIfShieldBreak(const Completion<>& onConfirm, ShieldBreakType type = ShieldBreakType::DRAMA) const;

    static void Describe(Fields<MarchDisplaySetting>& fields);
};

} // namespace Pellory
