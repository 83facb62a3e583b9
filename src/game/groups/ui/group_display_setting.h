/*
 * Holds the texts and the length limits for the screens about groups, as two separate assets. The
 * initializers give each field a usable value even if no data sets it. Texts with numbered
 * placeholders are completed by the code that shows them, so their numbers must match the order of
 * its arguments.
 */
#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// Texts that the screens about groups use.
class GroupDisplaySetting : public Asset {
public:
    static void Describe(Fields<GroupDisplaySetting>& fields);

    /// Shown in place of a missing value.
    LocalizedString noDataString = "—";
    LocalizedString createTitle = "Create Group";
    LocalizedString editTitle = "Edit Group";
    LocalizedString requestSuccessMessageFormat = "You have requested to join {0}";
    LocalizedString requestAlreadyInGroupTitle = "Change Crew?";
    // {0} is the group to leave and {1} is the group to join. A translation may move them, but
    // must not swap their numbers.
    LocalizedString requestAlreadyInGroupMessageFormat =
        "You're currently in a Crew! To join another Crew, you need to leave your current Crew. Are you sure you want "
        "to leave {0} and join {1}?";
    LocalizedString leaveConfirmTitle = "Are you sure?";
    LocalizedString leaveConfirmMessage = "Are you sure you want to leave this group?";
    // For an owner who leaves other members behind. An owner who is the only member gets the
    // `disbandConfirm` texts instead.
    LocalizedString ownerLeaveConfirmTitle = "Are you sure?";
    LocalizedString ownerLeaveConfirmMessage = "Are you sure you want to leave this group?\n\nLeadership will be "
                                               "transferred to the next highest ranking member.";
    LocalizedString changeOwnerTitle = "Transfer group leadership?";
    LocalizedString changeOwnerMessage = "Are you sure you want to transfer the leadership of this group?";
    LocalizedString kickConfirmTitle = "Are you sure?";
    LocalizedString kickConfirmMessageFormat = "Are you sure you want to kick {0}";
    LocalizedString disbandConfirmTitle = "Are you sure?";
    LocalizedString disbandConfirmMessage = "Are you sure you want to disband this group?";
    LocalizedString changeRoleSuccessMessageFormat = "{0} is now {1}";
};

/// The limits for the length of a group's tag, name and description, in UTF-16 units.
class GroupInputSetting : public Asset {
public:
    static void Describe(Fields<GroupInputSetting>& fields);

    int minTagLength = 1;
    // A character outside the basic plane, such as most emoji, takes two units, so a tag of 3
    // units has room for one of these and one letter.
    int maxTagLength = 3;
    int minNameLength = 1;
    int maxNameLength = 20;
    int maxDescriptionLength = 400;
};

} // namespace Pellory
