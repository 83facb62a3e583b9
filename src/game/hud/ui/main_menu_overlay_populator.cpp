/*
 * Fills in the data of a menu and connects two of its buttons, forum and help, to their actions.
 * These callbacks are added by the same method at runtime and in the designer, whereas the flags
 * and the Discord link are set only when runtime populating starts. They are read once and not
 * observed, so a later change shows only when populating starts again.
 */
#include "engine/data/type_registry.h"
#include "game/account/model/forum_utility.h"
#include "game/account/model/helpshift_manager.h"
#include "game/common/ui/page_link.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/discord_setting.h"
#include "game/core/stores/config_store.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "platform/build_info.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The menu that the last button of the toolbar opens. Most of the menu's buttons have populators of their own.
class MainMenuOverlayPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MainMenuOverlayPopulator>& fields);

private:
    void RuntimeInitialize() override { SharedInitialize(); }
    void DesignerInitialize() override { SharedInitialize(); }
    void StartRuntimePopulating() override;

    void SharedInitialize();

    Ref<DiscordSetting> discordSetting;
};

} // namespace

void MainMenuOverlayPopulator::SharedInitialize() {
    AddCallback("on_forum", &ForumUtility::OpenForum);
    AddCallback("on_help", [] { HelpshiftManager::Instance().ShowHelp(); });
}

void MainMenuOverlayPopulator::StartRuntimePopulating() {
    widgetData["is_forum_enabled"] = ConfigStore::Config().forumEnabled;
    widgetData["is_help_enabled"] = HelpshiftManager::CanShowHelp();
    widgetData["discord_link_params"] = PageLink(discordSetting->inviteUrl);
    // The id serves only as a sign that there is a promotion: 0 gives false, 7 gives true.
    const int newestPromotionId = CrossPromoStore::Instance().lastCrossPromoId.Val();
    widgetData["are_games_promoted"] = newestPromotionId > 0;
    // Depends on the build alone, so no setting or progress of the player can turn this entry on
    // in a release build.
    widgetData["is_mini_game_enabled"] = IsDebugBuild();
    widgetData["is_gifting_visible"] = GiftService::IsGiftingVisible();
    SetDirty();
}

void MainMenuOverlayPopulator::Describe(Fields<MainMenuOverlayPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("discordSetting", &MainMenuOverlayPopulator::discordSetting);
}

const Registration mainMenuOverlayPopulator([](TypeRegistry& types) { types.Add<MainMenuOverlayPopulator>(); });

} // namespace Pellory
