#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "runtime/callback.h"

namespace Pellory {

/// The texts of the popup that asks the player before a march breaks their shield.
struct MarchDisplaySetting : Asset {
    enum class ShieldBreakType { DRAMA, DEFEND, SCOUT };

    LocalizedString title = "Break Shield?";
    LocalizedString dramaMessage =
        "Causing drama while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString defendMessage =
        "Defending while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString scoutMessage = "Scouting while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString confirmText = "Continue";

    /// Asks whether to break the player's shield, and runs `onConfirm` if the player agrees. Without a shield, runs
    /// `onConfirm` immediately.
    void ConfirmIfShieldBreak(const Completion<>& onConfirm, ShieldBreakType type = ShieldBreakType::DRAMA) const;

    static void Describe(Fields<MarchDisplaySetting>& fields);
};

} // namespace Pellory
