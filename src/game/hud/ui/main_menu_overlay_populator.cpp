#include "game/hud/ui/main_menu_overlay_populator.h"

#include "game/account/model/forum_utility.h"
#include "game/account/model/helpshift_manager.h"
#include "game/common/ui/page_link.h"
#include "game/core/records/discord_setting.h"
#include "game/core/stores/config_store.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "platform/build_info.h"
#include "runtime/fields.h"

namespace Pellory {

void MainMenuOverlayPopulator::SharedInitialize() {
    AddCallback("on_forum", &ForumUtility::OpenForum);
    AddCallback("on_help", [] { HelpshiftManager::Instance().ShowHelp(); });
}

void MainMenuOverlayPopulator::StartRuntimePopulating() {
    widgetData["is_forum_enabled"] = ConfigStore::Config().forumEnabled;
    widgetData["is_help_enabled"] = HelpshiftManager::CanShowHelp();
    widgetData["discord_link_params"] = PageLink(discordSetting->inviteUrl);
    widgetData["are_games_promoted"] = CrossPromoStore::Instance().lastCrossPromoId.Val() > 0;
    widgetData["is_mini_game_enabled"] = IsDebugBuild();
    widgetData["is_gifting_visible"] = GiftService::IsGiftingVisible();
    SetDirty();
}

void MainMenuOverlayPopulator::Describe(Fields<MainMenuOverlayPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("discordSetting", &MainMenuOverlayPopulator::discordSetting);
}

} // namespace Pellory
