#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "runtime/callback.h"

namespace Pellory {

/// The question that is asked before a march breaks the player's shield.
struct MarchDisplaySetting : Asset {
    enum class ShieldBreakType { DRAMA, DEFEND, SCOUT };

    LocalizedString title = "Break Shield?";
    LocalizedString dramaMessage =
        "Causing drama while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString defendMessage =
        "Defending while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString scoutMessage = "Scouting while shielded will break your shield! Are you sure you want to continue?";
    LocalizedString confirmText = "Continue";

    /// Without a shield it goes ahead at once.
    void ConfirmIfShieldBreak(const Completion<>& onConfirm, ShieldBreakType type = ShieldBreakType::DRAMA) const;

    static void Describe(Fields<MarchDisplaySetting>& fields);
};

} // namespace Pellory
