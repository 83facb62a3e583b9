#include "game/chat/chat_registration.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/chat_badges.h"
#include "game/chat/model/notice_poll_controller.h"
#include "game/chat/ui/friends/block_list_populator.h"
#include "game/chat/ui/friends/friends_dialog_populator.h"
#include "game/chat/ui/friends/select_friend_dialog_populator.h"

namespace Pellory {

void RegisterChatTypes(TypeRegistry& registry) {
    registry.Add<NoticePollController>();
    registry.Add<AnnouncementBadgeDataSource>()
        .Add<CombatNoticeBadgeDataSource>()
        .Add<IncomingFriendRequestBadgeDataSource>();
    registry.Add<FriendsDialogPopulator>().Add<BlockListPopulator>();
    registry.Add<SelectFriendDialogPopulator>().Method("OnUsernameChanged",
                                                       &SelectFriendDialogPopulator::OnUsernameChanged);
}

} // namespace Pellory
