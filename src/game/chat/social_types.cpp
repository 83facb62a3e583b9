/*
 * Adds the badge data sources and the notice poller of the social features to the given registry,
 * so that a caller needs none of their headers.
 */
#include "game/chat/social_types.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/notice_poll_controller.h"
#include "game/groups/model/group_badges.h"

namespace Pellory {

void RegisterSocialTypes(TypeRegistry& registry) {
    registry.Add<GroupBadgeDataSource>()
        .Add<GroupInviteBadgeDataSource>()
        .Add<PendingGiftRequestBadgeDataSource>()
        .Add<AllyBadgeDataSource>()
        .Add<CombatNoticeBadgeDataSource>()
        .Add<AnnouncementBadgeDataSource>()
        .Add<IncomingFriendRequestBadgeDataSource>()
        .Add<NoticePollController>();
}

} // namespace Pellory
