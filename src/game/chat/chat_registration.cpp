#include "game/chat/chat_registration.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/chat_badges.h"
#include "game/chat/model/notice_poll_controller.h"

namespace Pellory {

void RegisterChatTypes(TypeRegistry& registry) {
    registry.Add<NoticePollController>();
    registry.Add<AnnouncementBadgeDataSource>()
        .Add<CombatNoticeBadgeDataSource>()
        .Add<IncomingFriendRequestBadgeDataSource>();
}

} // namespace Pellory
