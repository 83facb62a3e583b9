/*
 * Adds the badge data sources, the populators and one display setting for events and errands to
 * the registry that the caller passes in. The function keeps no state of its own, and its result
 * is only what the registry then contains. The types are grouped into chains by feature, and each
 * type is named as a template argument, so its header must be included above.
 */
#include "game/events/events_registration.h"

#include "engine/data/type_registry.h"
#include "game/events/model/clanchests/clan_chest_badge_data_source.h"
#include "game/events/model/competitions/competition_badge_data_source.h"
#include "game/events/model/crisis/crisis_quest_badge_data_source.h"
#include "game/events/model/errands/duration_quest_badges.h"
#include "game/events/model/gauntlet/gauntlet_quest_badge_data_source.h"
#include "game/events/ui/checkin/daily_login_hud_populator.h"
#include "game/events/ui/checkin/daily_login_view_populator.h"
#include "game/events/ui/clanchests/gift_detail_view_populator.h"
#include "game/events/ui/clanchests/gift_packages_view_populator.h"
#include "game/events/ui/competitions/competition_action_group_set_populator.h"
#include "game/events/ui/competitions/competition_detail_populator.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/events/ui/competitions/competition_hud_populator.h"
#include "game/events/ui/competitions/competition_leaderboard_populator.h"
#include "game/events/ui/competitions/competition_list_populator.h"
#include "game/events/ui/competitions/competition_reward_list_populator.h"
#include "game/events/ui/competitions/competition_submit_score_populator.h"
#include "game/events/ui/crisis/crisis_quest_hud_populator.h"
#include "game/events/ui/crisis/crisis_quest_populator.h"
#include "game/events/ui/errands/duration_quest_list_child_populator.h"
#include "game/events/ui/errands/duration_quest_list_view_populator.h"
#include "game/events/ui/gauntlet/gauntlet_quest_hud_populator.h"
#include "game/events/ui/gauntlet/gauntlet_quest_populator.h"
#include "game/events/ui/leaderboard/leaderboard_dialog_populator.h"
#include "game/events/ui/leaderboard/status_leaderboard_info_populator.h"

namespace Pellory {

// The header only declares `TypeRegistry`, which is enough for a reference. The calls to `Add`
// need the full definition, so `type_registry.h` is included here.
void RegisterEventsTypes(TypeRegistry& registry) {
    // `Add` returns something on which `Add` can be called again, so a new type for competitions
    // can go anywhere in this chain.
    registry.Add<CompetitionDisplaySetting>()
        .Add<CompetitionBadgeDataSource>()
        .Add<CompetitionHudPopulator>()
        .Add<CompetitionListPopulator>()
        .Add<CompetitionDetailPopulator>()
        .Add<CompetitionLeaderboardPopulator>()
        .Add<CompetitionRewardListPopulator>()
        .Add<CompetitionSubmitScorePopulator>()
        .Add<CompetitionActionGroupSetPopulator>();
    // Besides the types for errands, which the code calls duration quests, this chain contains the
    // two populators for the daily login.
    registry.Add<DurationQuestAvailableSlotBadgeDataSource>()
        .Add<DurationQuestCollectableBadgeDataSource>()
        .Add<CityDurationQuestTimerMenuButtonBadgeDataSource>()
        .Add<ClanDurationQuestTimerMenuButtonBadgeDataSource>()
        .Add<DailyLoginHudPopulator>()
        .Add<DailyLoginViewPopulator>()
        .Add<DurationQuestListChildPopulator>()
        .Add<DurationQuestListViewPopulator>();
    // The gauntlet and the crisis have the same three parts: a badge data source, a populator for
    // the HUD and one for the quest itself.
    registry.Add<GauntletQuestBadgeDataSource>().Add<GauntletQuestHudPopulator>().Add<GauntletQuestPopulator>();
    registry.Add<CrisisQuestBadgeDataSource>().Add<CrisisQuestHudPopulator>().Add<CrisisQuestPopulator>();
    // The two populators named after gifts belong to crew chests, as the folder of their headers
    // shows.
    registry.Add<ClanChestBadgeDataSource>().Add<GiftDetailViewPopulator>().Add<GiftPackagesViewPopulator>();
    // These two come from the general leaderboard folder. The leaderboard of a competition has its
    // own populator in the first chain.
    registry.Add<LeaderboardDialogPopulator>().Add<StatusLeaderboardInfoPopulator>();
}

} // namespace Pellory
