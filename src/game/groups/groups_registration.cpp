/*
 * Adds the badge sources, settings and populators of groups, allies, gifts and timers to the
 * registry it is given. These types are listed by hand in one function, unlike populators that
 * bring their own static `Registration` object, so they become known only when this function is
 * called.
 */
#include "game/groups/groups_registration.h"

#include "engine/data/type_registry.h"
#include "game/groups/ui/allies/ally_activity_populator.h"
#include "game/groups/ui/allies/ally_detail_populator.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/groups/ui/allies/ally_main_populator.h"
#include "game/groups/ui/allies/hired_allies_populator.h"
#include "game/groups/ui/allies/offered_allies_populator.h"
#include "game/groups/ui/allies/search_allies_populator.h"
#include "game/groups/ui/choose_gift_populator.h"
#include "game/groups/ui/create_edit_group_populator.h"
#include "game/groups/ui/gifts/gift_inbox_populator.h"
#include "game/groups/ui/gifts/gift_message_populator.h"
#include "game/groups/ui/group_badges.h"
#include "game/groups/ui/group_inbox_populator.h"
#include "game/groups/ui/group_info_menu_child_populator.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/groups/ui/group_invitation_populator.h"
#include "game/groups/ui/group_list_populator.h"
#include "game/groups/ui/group_member_list_populator.h"
#include "game/groups/ui/group_role_info_populator.h"
#include "game/groups/ui/group_role_picker_populator.h"
#include "game/groups/ui/group_search_populator.h"
#include "game/groups/ui/join_request_list_populator.h"
#include "game/groups/ui/timer_display_setting.h"
#include "game/groups/ui/timer_help_badge_data_source.h"
#include "game/groups/ui/timer_help_list_populator.h"

namespace Pellory {

// A new type needs both its include and an `Add` here. Forgetting the `Add` still compiles, but
// the registry then doesn't learn of the type from this function.
void RegisterGroupsTypes(TypeRegistry& registry) {
    registry.Add<GroupBadgeDataSource>().Add<GroupInviteBadgeDataSource>();
    registry.Add<PendingGiftRequestBadgeDataSource>().Add<AllyBadgeDataSource>();
    registry.Add<GroupDisplaySetting>().Add<GroupInputSetting>();
    registry.Add<GroupListPopulator>().Add<GroupSearchPopulator>().Add<GroupInboxPopulator>();
    registry.Add<GroupInfoPopulator>().Add<GroupInfoMenuChildPopulator>().Add<CreateEditGroupPopulator>();
    registry.Add<GroupInvitationPopulator>().Add<JoinRequestListPopulator>();
    registry.Add<GroupMemberListPopulator>().Add<GroupRoleInfoPopulator>().Add<GroupRolePickerPopulator>();
    registry.Add<AllyDisplaySetting>().Add<AllyMainPopulator>().Add<AllyDetailPopulator>();
    registry.Add<HiredAlliesPopulator>().Add<OfferedAlliesPopulator>().Add<AllyActivityPopulator>();
    // The `Method` calls must directly follow the `Add` of the class they belong to. They make the
    // two handlers available under the quoted names, which don't change along with a renamed
    // method. Taking their addresses here also requires both handlers to be public.
    registry.Add<SearchAlliesPopulator>()
        .Method("OnCostRangeEndEdit", &SearchAlliesPopulator::OnCostRangeEndEdit)
        .Method("OnUsernameInputEndEdit", &SearchAlliesPopulator::OnUsernameInputEndEdit);
    registry.Add<GiftInboxPopulator>().Add<ChooseGiftPopulator>().Add<GiftMessagePopulator>();
    registry.Add<TimerDisplaySetting>().Add<TimerHelpListPopulator>().Add<TimerHelpBadgeDataSource>();
}

} // namespace Pellory
