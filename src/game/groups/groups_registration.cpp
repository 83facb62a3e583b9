#include "game/groups/groups_registration.h"

#include "engine/data/type_registry.h"
#include "game/groups/model/group_badges.h"
#include "game/groups/ui/timer_display_setting.h"
#include "game/groups/ui/timer_help_badge_data_source.h"
#include "game/groups/ui/timer_help_list_populator.h"

namespace Pellory {

void RegisterGroupsTypes(TypeRegistry& registry) {
    registry.Add<GroupBadgeDataSource>().Add<GroupInviteBadgeDataSource>();
    registry.Add<PendingGiftRequestBadgeDataSource>().Add<AllyBadgeDataSource>();
    registry.Add<TimerDisplaySetting>().Add<TimerHelpListPopulator>().Add<TimerHelpBadgeDataSource>();
}

} // namespace Pellory
