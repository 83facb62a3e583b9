/*
 * Links the members of a player's preview, and of the response that holds such previews, to their
 * field names in the data.
 */
#include "game/core/records/user_preview.h"

#include "game/groups/records/group.h"
#include "runtime/fields.h"

namespace Pellory {

void UserPreview::Describe(Fields<UserPreview>& fields) {
    // The strings are the names in the data, so a member can be renamed without changing them.
    fields.Add("user_id", &UserPreview::userId)
        .Add("username", &UserPreview::username)
        .Add("avatar_type", &UserPreview::avatarType)
        .Add("avatar_id", &UserPreview::avatarId)
        .Add("group_tag", &UserPreview::groupTag)
        .Add("group_info", &UserPreview::groupInfo);
}

void UserPreviewsResponse::Describe(Fields<UserPreviewsResponse>& fields) {
    fields.Add("user_previews", &UserPreviewsResponse::userPreviews);
}

} // namespace Pellory
