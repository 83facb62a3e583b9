#include "game/hud/ui/profile_mini_populator.h"

#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/realm/records/march.h"

namespace Pellory {

ValueList ProfileMiniPopulator::BuildArgs(const Ref<User>& user, RealmCoordinate coordinate) {
    return {user->userId, user, nullptr, Value::Box(coordinate)};
}

ValueList ProfileMiniPopulator::BuildArgs(const March& march) {
    const int avatarId = march.InitiatorAvatarInfo().value_or(AvatarInfo()).avatarId;
    const ValueDictionary prefill{{"username_text", march.ownerUsername},
                                  {"group_name_text", ""},
                                  {"group_tag_text", march.ownerGroupName},
                                  {"avatar", AvatarWidgetPopulator::PopulateWidgetData(avatarId)},
                                  {"avatar_half_body", HalfBodyAvatarWidgetPopulator::PopulateWidgetData(avatarId)}};
    return {march.ownerUserId, nullptr, prefill};
}

} // namespace Pellory
