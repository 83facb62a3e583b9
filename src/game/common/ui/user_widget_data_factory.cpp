/*
 * Copies a player's name, group tag and avatar into the data of two kinds of cells, which expect
 * different keys for the same values. `user` must not be null.
 */
#include "game/common/ui/user_widget_data_factory.h"

#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/user.h"

namespace Pellory {

void UserWidgetDataFactory::PopulateUserPreview(const DictionaryRef& data, const Ref<User>& user) {
    data["username_text"] = user->username;
    data["group_tag_text"] = user->groupTag;
    data["is_in_group"] = user->groupId.has_value();
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId, user);
}

void UserWidgetDataFactory::PopulateUserInvitePreview(const DictionaryRef& data, const Ref<User>& user) {
    data["name_text"] = user->username;
    data["group_text"] = user->groupTag;
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId, user);
    // Holds the user itself, so the button's callback needs no lookup.
    data["invite_params"] = ListRef{user};
}

} // namespace Pellory
