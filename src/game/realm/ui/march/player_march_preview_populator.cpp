/*
 * Fills the widget data of a view about one march and handles its buttons. Setup stores the march
 * from the arguments. The first populating then writes what stays fixed and subscribes to the
 * march's entry in the `RealmStore`. When that entry changes, the stored march is replaced, the
 * state of the buttons is refreshed and, as long as the hero's record is missing, it is fetched.
 * The view dismisses itself once the march is gone or has another destination.
 */
#include "game/realm/ui/march/player_march_preview_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/other_user.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// `RuntimeSetup` reads this list back into `march`, so both must agree on its contents.
ListRef PlayerMarchPreviewPopulator::BuildArgs(const Ref<March>& march) {
    return {march};
}

void PlayerMarchPreviewPopulator::RuntimeInitialize() {
    // These two handlers read `march` without checking for designer data, unlike `OnViewProfile`,
    // which is registered in `AddCallbacks`.
    AddCallback("on_cause_drama", &PlayerMarchPreviewPopulator::OnCauseDrama);
    AddCallback("on_recall", &PlayerMarchPreviewPopulator::OnRecall);
}

void PlayerMarchPreviewPopulator::AddCallbacks() {
    AddCallback("on_view_profile", &PlayerMarchPreviewPopulator::OnViewProfile);
}

void PlayerMarchPreviewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, march);
}

void PlayerMarchPreviewPopulator::StartRuntimePopulating() {
    widgetData["player_name_text"] = MarchExtension::GetLeaderName(*march);
    widgetData["avatar"] = MarchWidgetData::Avatar(march->InitiatorAvatarInfo(), /*tapArgument=*/march);
    // The handlers for drama and recall take no arguments and use the stored `march`, so their
    // parameter lists are empty.
    const ListRef noArguments;
    widgetData["cause_drama_params"] = noArguments;
    widgetData["on_recall_params"] = noArguments;
    widgetData["is_my_march"] = march->OwnedByMe();
    widgetData["is_crewmate"] = march->OwnedByMyClanMember();
    // Must run before the subscription below. That calls `OnMarchUpdate` at once, which may look
    // up the player's own hero by the `heroType` that is set here.
    PopulateHero();
    // The name is delivered to a callback, which marks the data as dirty itself so that a late
    // answer still shows up.
    SiteWidgetData::FetchBuildingName(MarchExtension::GetDestinationCoordinate(*march),
                                      {this, [this](std::string name) {
                                           widgetData["building_name_text"] = name;
                                           SetDirty();
                                       }});
    CallNowAndOnChange(&PlayerMarchPreviewPopulator::OnMarchUpdate,
                       KeyIn(RealmStore::Instance().marches, march->Key()));
}

void PlayerMarchPreviewPopulator::OnMarchUpdate() {
    const Ref<March> current = RealmStore::Instance().marches.Get(march->Key());
    // Compares with the old `march`, so this must come before the assignment below. Afterwards
    // both sides would be the same march, and a new destination would go unnoticed.
    if (!current || current->DestinationSiteKey() != march->DestinationSiteKey())
        return DismissView();
    march = current;
    widgetData["can_cause_drama"] = MarchExtension::IsAtLobby(*march);
    widgetData["can_recall"] = MarchExtension::Recallable(*march);
    // Until the view has the hero's record, each change of the march requests it again. The server only sends the
    // record after the march has arrived.
    if (!widgetData.Contains("razeze_level"))
        FetchHeroRecord();
}

// Sets `heroType` and the parts of the view that depend only on the kind of hero. Without a hero
// the type is 0 and a default `Hero` supplies the tag data. If no tier is found, the view falls
// back to a default picture, the name "Unknown" and a star tier of 0.
void PlayerMarchPreviewPopulator::PopulateHero() {
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
    heroType = hero ? hero->heroType : 0;
    HeroWidgetDataFactory::PopulateHeroTagData(widgetData, hero ? *hero : Hero());
    // A march doesn't contain the tier of its hero, so the view shows the first tier.
    const Ref<HeroTier> tier = HeroService::GetHeroTier(heroType, /*heroTier=*/1);
    widgetData["razeze_address"] = tier ? tier->displayedAsset : UserHeroExtension::DEFAULT_ROOMY_FULL;
    widgetData["razeze_name_text"] = tier ? tier->name : LocalizedString("Unknown").ToString();
    widgetData["razeze_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(tier ? tier->heroTier : 0);
}

// The player's own hero comes straight from the `HeroStore`, while another player's hero has to be
// requested from the server. If the store lacks the hero, nothing is written, so "razeze_level"
// stays absent and the next change of the march tries again.
void PlayerMarchPreviewPopulator::FetchHeroRecord() {
    if (march->OwnedByMe()) {
        if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType))
            PopulateHeroRecord(UserHeroExtension::GetUserHeroShallow(*hero));
        return;
    }
    // The request names the place where the march is stationed, so both optionals must be set
    // before they are dereferenced below.
    const bool hasArrived = march->stationingObjectType && march->stationingObjectId;
    if (!march->ownerUserId || !hasArrived)
        return;
    // After a failure, `RetryLater` usually runs this function again instead of repeating the call, because the march
    // may have changed by then.
    const Callback<void(Ref<UserHeroShallow>)> onHero{this, &PlayerMarchPreviewPopulator::PopulateHeroRecord};
    // The answer is matched against the captured march, the one the request was made for, because
    // `OnMarchUpdate` may have replaced the member by then. If the answer doesn't contain the
    // hero, nothing is written and a later change asks again.
    WorldAPI::GetUserHeroesAtLocation(
        {*march->ownerUserId}, *march->stationingObjectType, *march->stationingObjectId,
        [onHero, march = march](const Ref<OtherUsersHeroesInfo>& answer) {
            if (const auto hero = MarchExtension::FindHero(*march, answer->otherUsersHeroesShallowStats))
                onHero(hero);
        },
        RetryLater({this, &PlayerMarchPreviewPopulator::FetchHeroRecord}), /*retry=*/false);
}

// Writes the record from either source. Once "razeze_level" is present, `OnMarchUpdate` stops
// fetching, so health and level are not refreshed by later changes of the march.
void PlayerMarchPreviewPopulator::PopulateHeroRecord(const Ref<UserHeroShallow>& hero) {
    const int maxHealth = hero->statsMap.Get(AbstractHeroStats::MAX_HEALTH);
    widgetData["razeze_hp_current_amount"] = hero->health;
    // The bar needs a fraction: 30 of 120 health gives 0.25. Without the casts, the integer
    // division would give 0. A maximum of 0 yields an empty bar instead of a division by zero.
    widgetData["razeze_hp_value"] =
        maxHealth > 0 ? static_cast<float>(hero->health) / static_cast<float>(maxHealth) : 0.0F;
    widgetData["razeze_level"] = hero->level;
    widgetData["razeze_power_text"] = UserHeroShallowExtension::GetTotalInfluenceStat(*hero);
    SetDirty();
}

// The checks run from the march to the player: first whether the target is at a lobby, then
// whether a hero can be sent, and only then the question about the shield.
void PlayerMarchPreviewPopulator::OnCauseDrama() {
    if (!MarchExtension::IsAtLobby(*march))
        return PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::MarchError, LocalizedString("You can only cause drama with razezes at a lobby!"));
    if (!UIHeroService::ValidateSendableHeroesAvailable()) // Shows a toast if no hero has a room.
        return;
    // If the player's home has a shield, a popup first asks whether the attack may end it. The site or the march may
    // disappear while this popup is open.
    marchSettings->ConfirmIfShieldBreak([march = march, view = marchSelectViewLayerPair] {
        // Looks everything up again when the popup is confirmed. The lambda holds copies of the
        // march and the view pair rather than `this`, so it doesn't depend on the preview still
        // being open. If the site or the march is gone, nothing opens.
        const RealmStore& store = RealmStore::Instance();
        const auto siteKey = march->DestinationSiteKey();
        const Ref<Site> site = siteKey ? store.sites.Get(*siteKey) : nullptr;
        if (site && store.marches.Contains(march->Key()))
            ViewManager::Instance().PresentView(view, MarchSelectionDialogPopulator::BuildArgs(
                                                          site, ConflictType::ADVERSARIAL, Intent::IDLE_ATTACK, march));
    });
}

void PlayerMarchPreviewPopulator::OnViewProfile() {
    // With designer data there may be no march to dereference, so the profile then opens without
    // arguments.
    ViewManager::Instance().PresentView(profileViewLayerPair,
                                        useDesignerData ? ListRef() : ProfileMiniPopulator::BuildArgs(*march));
}

// Closes the view without waiting for the server's answer. A failure is reported through the
// callback.
void PlayerMarchPreviewPopulator::OnRecall() {
    WorldAPI::RecallUserMarch(march->GetMarchType(), march->objectId, /*success=*/{}, GetPlayerFacingFailureCallback(),
                              /*retry=*/true);
    DismissView();
}

void PlayerMarchPreviewPopulator::Describe(Fields<PlayerMarchPreviewPopulator>& fields) {
    using Self = PlayerMarchPreviewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("marchSelection", &Self::marchSelectViewLayerPair)
        .Add("profile", &Self::profileViewLayerPair)
        .Add("marchSettings", &Self::marchSettings);
}

// Nothing refers to this object by name, but it must stay, because it adds the class to the
// `TypeRegistry`.
const Registration playerMarchPreviewPopulator([](TypeRegistry& types) { types.Add<PlayerMarchPreviewPopulator>(); });

} // namespace Pellory
