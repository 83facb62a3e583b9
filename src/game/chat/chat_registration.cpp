/*
 * Adds the components of chat, mail, notices, friends and reports to the type registry, one chain
 * for each related group. Data can only name a type once it has been registered, so a new
 * populator or badge source needs an entry as well as its class.
 */
#include "game/chat/chat_registration.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/chat_badges.h"
#include "game/chat/model/notice_poll_controller.h"
#include "game/chat/ui/channels/chat_dialog_populator.h"
#include "game/chat/ui/channels/chat_preview_populator.h"
#include "game/chat/ui/conversations/create_private_chat_dialog_populator.h"
#include "game/chat/ui/conversations/private_chat_populator.h"
#include "game/chat/ui/friends/block_list_populator.h"
#include "game/chat/ui/friends/friends_dialog_populator.h"
#include "game/chat/ui/friends/select_friend_dialog_populator.h"
#include "game/chat/ui/mail/announcement_detail_populator.h"
#include "game/chat/ui/mail/announcement_list_populator.h"
#include "game/chat/ui/reports/report_choose_reason_populator.h"
#include "game/chat/ui/reports/report_context_input_populator.h"
#include "game/chat/ui/reports/report_message_behaviour.h"
#include "game/chat/ui/share_coordinate_child_populator.h"

namespace Pellory {

void RegisterChatTypes(TypeRegistry& registry) {
    registry.Add<NoticePollController>();
    // The base class `NoticeBadgeDataSource` isn't in this chain, because it has no count of its
    // own. Only the sources that set a count are added.
    registry.Add<AnnouncementBadgeDataSource>()
        .Add<CombatNoticeBadgeDataSource>()
        .Add<IncomingFriendRequestBadgeDataSource>()
        .Add<AggregatePrivateChatBadgeDataSource>();
    registry.Add<ChatDialogPopulator>()
        .Add<ChatDisplaySetting>()
        .Add<ChatPreviewPopulator>()
        .Add<PrivateChatPopulator>()
        .Add<CreatePrivateChatDialogPopulator>()
        .Add<ShareCoordinateChildPopulator>();
    registry.Add<ReportMessageBehaviour>().Add<ReportChooseReasonPopulator>().Add<ReportContextInputPopulator>();
    registry.Add<AnnouncementListPopulator>().Add<AnnouncementDetailPopulator>();
    registry.Add<FriendsDialogPopulator>().Add<BlockListPopulator>();
    // This is the one type here that also registers a method. Data finds the handler by the
    // string, so the string must not change along with the C++ name.
    registry.Add<SelectFriendDialogPopulator>().Method("OnUsernameChanged",
                                                       &SelectFriendDialogPopulator::OnUsernameChanged);
}

} // namespace Pellory
