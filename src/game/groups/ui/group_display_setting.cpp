/*
 * Connects names to the fields of the two setting classes and registers both types. The header
 * holds the default values, and the names here are how data refers to the fields. A field added to
 * the header can't be set by name until it is added here too.
 */
#include "game/groups/ui/group_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void GroupDisplaySetting::Describe(Fields<GroupDisplaySetting>& fields) {
    using Self = GroupDisplaySetting;
    // The names are not always those of the members: `noData` leaves out "String", and four others
    // leave out "Format". Renaming a member is harmless, but changing a name breaks the link to
    // data that uses it.
    fields.Add("noData", &Self::noDataString)
        .Add("createTitle", &Self::createTitle)
        .Add("editTitle", &Self::editTitle)
        .Add("requestSuccessMessage", &Self::requestSuccessMessageFormat)
        .Add("requestAlreadyInGroupTitle", &Self::requestAlreadyInGroupTitle)
        .Add("requestAlreadyInGroupMessage", &Self::requestAlreadyInGroupMessageFormat)
        .Add("leaveConfirmTitle", &Self::leaveConfirmTitle)
        .Add("leaveConfirmMessage", &Self::leaveConfirmMessage)
        .Add("ownerLeaveConfirmTitle", &Self::ownerLeaveConfirmTitle)
        .Add("ownerLeaveConfirmMessage", &Self::ownerLeaveConfirmMessage)
        .Add("changeOwnerTitle", &Self::changeOwnerTitle)
        .Add("changeOwnerMessage", &Self::changeOwnerMessage)
        .Add("kickConfirmTitle", &Self::kickConfirmTitle)
        .Add("kickConfirmMessage", &Self::kickConfirmMessageFormat)
        .Add("disbandConfirmTitle", &Self::disbandConfirmTitle)
        .Add("disbandConfirmMessage", &Self::disbandConfirmMessage)
        .Add("changeRoleSuccessMessage", &Self::changeRoleSuccessMessageFormat);
}

// Tag and name have a lower and an upper limit, while the description only has an upper one.
void GroupInputSetting::Describe(Fields<GroupInputSetting>& fields) {
    fields.Add("minTagLength", &GroupInputSetting::minTagLength)
        .Add("maxTagLength", &GroupInputSetting::maxTagLength)
        .Add("minNameLength", &GroupInputSetting::minNameLength)
        .Add("maxNameLength", &GroupInputSetting::maxNameLength)
        .Add("maxDescriptionLength", &GroupInputSetting::maxDescriptionLength);
}

const Registration groupDisplaySetting([](TypeRegistry& types) {
    types.Add<GroupDisplaySetting>().Add<GroupInputSetting>();
});

} // namespace Pellory
