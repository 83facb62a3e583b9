/*
 * Turns a target and the player's heroes into widget data for a dialog, and passes the chosen hero
 * on to be sent. RuntimeSetup reads the arguments into one `MarchTarget` and shares it with
 * `MarchSending`, so a target that changes or is given up here changes there too.
 * StartRuntimePopulating then observes the stores. Updates of the heroes rebuild
 * `selectableHeroes`, updates of the site or march adjust `target`, and both lead to
 * PopulateForSelectedHero, which refreshes the hero's data and the button. `target` and `sending`
 * must exist before observing starts, because the update handlers use them without a null check.
 */
#include "game/realm/ui/march/march_selection_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_selection_popup_populator.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/inventory/model/player_balances.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_candidate.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// Orders by priority, then influence, then hero type. Influence is negated so that larger values
// sort first: at equal priority, 900 and 400 become -900 and -400, and the hero with 900 leads.
// The hero type breaks the remaining ties, so that the order doesn't change between two sorts of
// the same heroes. A type that the player doesn't own gets the priority for heroes who can't be
// sent.
int MarchSelectionDialogPopulator::MarchSelectionHeroTypeComparer::Compare(int heroTypeA, int heroTypeB) const {
    const auto sortKey = [this](int heroType) {
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
        return hero ? std::tuple(UserHeroExtension::MarchPriority(*hero, targetCoordinate),
                                 -UserHeroExtension::GetTotalInfluenceStat(*hero), heroType)
                    : std::tuple(UserHeroExtension::MarchSelectionPriority::CANNOT_SEND, 0, heroType);
    };
    // The qualifier is needed, because inside this struct a plain `Compare` would find the member
    // function, which takes two ints.
    return Pellory::Compare(sortKey(heroTypeA), sortKey(heroTypeB));
}

ListRef MarchSelectionDialogPopulator::BuildArgs(const Ref<Site>& targetSite, std::optional<ConflictType> conflictType,
                                                 Intent intent, const Ref<March>& targetMarch) {
    // The order of these four values must match the order in which RuntimeSetup reads them.
    return {targetSite, conflictType, intent, targetMarch};
}

void MarchSelectionDialogPopulator::Describe(Fields<MarchSelectionDialogPopulator>& fields) {
    using Self = MarchSelectionDialogPopulator;
    // The name "sending" belongs to the settings, not to the member `sending`, which RuntimeSetup
    // creates from them. State such as the target and the hero list isn't described here.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("heroSelection", &Self::heroSelectionView)
        .Add("powerBreakdown", &Self::powerBreakdownPair)
        .Add("abilityDetail", &Self::abilityDetailView)
        .Add("icons", &Self::iconConfig)
        .Add("maxDifficultyNumber", &Self::maxDifficultyNumber)
        .Add("sending", &Self::sendingSettings);
}

void MarchSelectionDialogPopulator::RuntimeInitialize() {
    using Self = MarchSelectionDialogPopulator;
    widgetData["is_titan"] = false;
    widgetData["enable_value_difficulty"] = false;
    widgetData["gathering_timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    AddCallback("select_hero_btn", &Self::OpenHeroSelection);
    AddCallback("move_prev_hero_btn", &Self::MovePrevHero);
    AddCallback("move_next_hero_btn", &Self::MoveNextHero);
    // Looks up `sending` at the time of the click, so a click reaches the object that the latest
    // RuntimeSetup has created.
    AddCallback("on_cost_button_clicked", [this] { sending->OnCostButtonClicked(); });
}

void MarchSelectionDialogPopulator::AddCallbacks() {
    AddCallback("power_breakdown_btn", &MarchSelectionDialogPopulator::OnPowerBreakdownClicked);
    AddCallback("on_ability_detail", &MarchSelectionDialogPopulator::OnAbilityDetail);
}

void MarchSelectionDialogPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("select_hero_btn", &MarchSelectionDialogPopulator::OpenHeroSelection);
    // With designer data the button just closes the layer, so this path needs neither a target nor
    // a `MarchSending`.
    AddCallback("send_march_btn", [this] { ViewManager::Instance().DismissAllViewsInLayer(CurrentLayer()); });
}

void MarchSelectionDialogPopulator::RuntimeSetup(const ListRef& args) {
    using Self = MarchSelectionDialogPopulator;
    // A new object for each setup, so that nothing of an earlier target remains. It has to exist
    // before the next call, which writes straight into its fields.
    target = New<MarchTarget>();
    ReadArguments(args, target->site, Optional(target->conflictType, ConflictType::ADVERSARIAL), target->intent,
                  target->targetMarch);
    // Without this, OnUserHeroUpdate would find the hero selected for the previous target and keep
    // them, instead of choosing the best one for the new target.
    selectableHeroes.reset();
    // During the call that sends the hero, `OnUserHeroUpdate` does nothing. So it must run again if the call fails.
    sending = New<MarchSending>(target, sendingSettings, /*onSent=*/Callback<>(this, &Self::OnSent),
                                /*onFailed=*/Callback<>(this, &Self::OnUserHeroUpdate));
}

void MarchSelectionDialogPopulator::StartRuntimePopulating() {
    using Self = MarchSelectionDialogPopulator;
    RealmStore& store = RealmStore::Instance();
    if (target->site)
        observations.ObserveKey(store.sites, target->site->Key(), {this, &Self::OnSiteUpdate});
    if (target->targetMarch)
        observations.ObserveKey(store.marches, target->targetMarch->Key(), {this, &Self::OnTargetMarchUpdate});
    // The button can show a cost. The player's belongings and bonuses decide whether they can pay it.
    observations.Observe(PlayerBalances, {this, &Self::PopulateSendMarchButton});
    observations.Observe(AttributeStore::AttributeGroups, {this, &Self::PopulateSendMarchButton});
    HeroStore& heroes = HeroStore::Instance();
    // Also runs OnUserHeroUpdate at once, so a hero is already selected when OnTargetUpdate fills
    // the button below.
    CallNowAndOnChange(&Self::OnUserHeroUpdate, heroes.userHeroes, heroes.heroHealingTimers, store.userMarches);
    OnTargetUpdate();
    // The id can arrive after the dialog has been filled, so the callback stores it and fills the
    // hero's part again.
    SiteWidgetData::FetchInteriorId(target->GetTargetCoordinate(), {this, [this](int id) {
                                                                        target->interiorId = id;
                                                                        PopulateForSelectedHero();
                                                                    }});
    // Applies the changes of the site and the march that happened while another screen covered this one.
    if (target->site)
        OnSiteUpdate(/*oldSite=*/nullptr, store.sites.Get(target->site->Key()));
    // Has to be tested here and not together with the site above: OnSiteUpdate may just have given
    // up the target, which also clears `targetMarch`.
    if (target->targetMarch)
        OnTargetMarchUpdate(/*oldMarch=*/nullptr, store.marches.Get(target->targetMarch->Key()));
}

void MarchSelectionDialogPopulator::StopRuntimePopulating() {
    // Clears the member together with stopping the routine, so no handle to a stopped routine is
    // left. The next start populates the selected hero again, and that sets a new timer if one is
    // needed.
    StopRoutine(std::exchange(checkMarchTimeCoroutine, nullptr));
}

// Ignores the old record from the store and compares with `target->site` instead, since that may
// be an older record kept on purpose. This is also why StartRuntimePopulating can pass null for
// it.
void MarchSelectionDialogPopulator::OnSiteUpdate(const Ref<Site>&, const Ref<Site>& newSite) {
    // The target is null once GiveUpTarget has run, and an update can still arrive after that.
    if (!target->site)
        return;
    // Gives up the target if it has disappeared, or if another hero of the player or of a crewmate has taken the job
    // first.
    if (!newSite || (newSite->GetSiteType() == SiteType::RESOURCE_NODE && newSite->OwnedByMeOrMyClanMember()))
        return GiveUpTarget();
    // If the site has moved or has another owner, it isn't the target that the player has chosen, so this keeps the old
    // record. A job may have another owner, because the hero can fight for it.
    const Site& oldSite = *target->site;
    const bool isOwnerAcceptable =
        newSite->ownerUserId == oldSite.ownerUserId || newSite->GetSiteType() == SiteType::RESOURCE_NODE;
    // For example, if a site passes from user 7 to user 9, the record with user 7 stays, unless
    // the site is a resource node. A change of `z` alone is enough to keep the old record.
    if (newSite->Coordinate() == oldSite.Coordinate() && newSite->z == oldSite.z && isOwnerAcceptable)
        target->site = newSite;
    OnTargetUpdate();
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::OnTargetMarchUpdate(const Ref<March>&, const Ref<March>& newMarch) {
    if (!target->targetMarch)
        return;
    // Gives up the target if the march has disappeared, or if the hero to be attacked has left the lobby.
    if (!newMarch || (target->intent == Intent::IDLE_ATTACK && !MarchExtension::IsAtLobby(*newMarch)))
        return GiveUpTarget();
    // Unlike a site, a march is replaced whatever has changed in it, so its new position and state
    // are used from now on.
    target->targetMarch = newMarch;
    OnTargetUpdate();
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::GiveUpTarget() {
    // Removes the target, so that a popup that is still open can't send anyone there.
    target->site = nullptr;
    target->targetMarch = nullptr;
    DismissView();
}

void MarchSelectionDialogPopulator::OnTargetUpdate() {
    // Comes first, because the widget data and the button below are built from the same target and
    // should see the updated intent.
    target->UpdateGatheringIntent();
    target->Populate(widgetData);
    PopulateSendMarchButton();
    SetDirty();
}

void MarchSelectionDialogPopulator::OnUserHeroUpdate() {
    // Keeps the selected hero while the server handles the call that sends them.
    if (sending->IsUnderway())
        return;
    // Posted heroes are those who have a room. Others can't be sent.
    std::vector<int> heroTypes = HeroStoreUtils::GetPostedHeroTypes();
    const MarchSelectionHeroTypeComparer comparer{target->GetTargetCoordinate()};
    // The sorted order serves twice: it decides which hero is offered first, and in which order
    // the player steps through them.
    Sort(heroTypes, [&](int a, int b) { return comparer.Compare(a, b); });

    std::optional<int> heroTypeToShow;
    const Ref<UserHero> selected = GetSelectedHero();
    // A selection that is still possible survives the update, even if another hero now sorts
    // higher. Otherwise the dialog would switch heroes under the player's finger.
    if (selected && UserHeroExtension::CanSendOrMoveHero(selected->heroType)) {
        heroTypeToShow = selected->heroType;
    } else {
        // Takes the first hero in sorted order who can go. With 12, 5, 8, where 12 can't be sent,
        // it shows 5. If none can go, `heroTypeToShow` stays empty and the list is built without a
        // preferred hero.
        const auto firstReady = std::ranges::find_if(heroTypes, UserHeroExtension::CanSendOrMoveHero);
        if (firstReady != heroTypes.end())
            heroTypeToShow = *firstReady;
    }
    // The player can step through these heroes in a circle.
    selectableHeroes = Looper<Ref<UserHero>>::InOrder(HeroStore::Instance().userHeroes.BackingDictionary(),
                                                      heroTypeToShow, std::move(heroTypes));
    PopulateForSelectedHero();
}

Ref<UserHero> MarchSelectionDialogPopulator::GetSelectedHero() const {
    // Covers both the time before the first list is built and an empty list, so GetCurrent is
    // called only when there is an element.
    return selectableHeroes && selectableHeroes->GetCount() > 0 ? selectableHeroes->GetCurrent() : nullptr;
}

// The common last step after a change of hero, target or time. Without a hero it refreshes just
// the page count and the button.
void MarchSelectionDialogPopulator::PopulateForSelectedHero() {
    widgetData["page_count"] = selectableHeroes ? selectableHeroes->GetCount() : 0;
    if (const Ref<UserHero> hero = GetSelectedHero()) {
        MarchCandidate(hero, target).Populate(widgetData, iconConfig, maxDifficultyNumber);
        PopulateLocation(*hero);
        UpdateIsLateForRally(hero);
    }
    PopulateSendMarchButton();
    SetDirty();
}

// Shows the march's description at once and adds the building's name when that arrives, so there
// is a text even if no name comes. "Waiting" and "Library" become "Waiting in Library".
void MarchSelectionDialogPopulator::PopulateLocation(const UserHero& hero) {
    if (UserHeroExtension::IsHome(hero)) {
        widgetData["current_location"] =
            (UserHeroExtension::IsHealing(hero) ? LocalizedString("Destressing") : LocalizedString("At home"))
                .ToString();
        return;
    }
    const Ref<March> march = UserHeroExtension::GetMarch(hero);
    if (!march)
        return;
    const std::string description = MarchExtension::GetMarchLongDescription(*march);
    widgetData["current_location"] = description;
    if (march->Returning()) // The march's destination is now the player's home.
        return;
    // The callback holds the hero type and not `hero`, which is a reference and may be gone by the
    // time the name arrives.
    SiteWidgetData::FetchBuildingName(MarchExtension::GetDestinationCoordinate(*march),
                                      {this, [this, description, heroType = hero.heroType](std::string building) {
                                           const Ref<UserHero> selected = GetSelectedHero();
                                           // The player may have selected another hero in the meantime.
                                           if (building.empty() || !selected || selected->heroType != heroType)
                                               return;
                                           widgetData["current_location"] =
                                               Format(LocalizedString("{0} in {1}"), description, building);
                                           SetDirty();
                                       }});
}

void MarchSelectionDialogPopulator::UpdateIsLateForRally(const Ref<UserHero>& hero) {
    // Each populate comes through here, so without stopping the old timer they would pile up, and
    // one set for another hero would still fire.
    StopRoutine(std::exchange(checkMarchTimeCoroutine, nullptr));
    widgetData["is_march_late"] = false;
    if (!target->IsJoiningOffensiveRally())
        return;
    // With 40 seconds to spare the hero isn't late, and the dialog is filled again in 40 seconds.
    // With -5 the hero is late already, and no timer is set.
    const double secondsToSpare = MarchCandidate(hero, target).SecondsToSpare();
    widgetData["is_march_late"] = secondsToSpare < 0;
    // Updates the dialog again at the moment from which the hero would come too late.
    if (secondsToSpare >= 0)
        checkMarchTimeCoroutine = StartRoutine(CheckMarchTime(secondsToSpare));
}

Routine MarchSelectionDialogPopulator::CheckMarchTime(double secondsToSpare) {
    co_await Seconds(secondsToSpare);
    // Must stay the last statement: populating reaches UpdateIsLateForRally, which stops this very
    // routine through the stored handle, and sets a new one if there is still time.
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::OpenHeroSelection() {
    // Only offers posted heroes, who have a room. Others can't be sent.
    const Ref<UserHero> selected = GetSelectedHero();
    ViewManager::Instance().PresentView(
        heroSelectionView, useDesignerData ? ListRef()
                                           : HeroSelectionPopupPopulator::BuildArgs(
                                                 {this, &MarchSelectionDialogPopulator::SelectHero},
                                                 selected ? std::optional(selected->heroType) : std::nullopt,
                                                 HeroStoreUtils::GetPostedHeroTypes()));
}

void MarchSelectionDialogPopulator::SelectHero(const Ref<UserHero>& hero) {
    // This list comes from HeroService and not from the comparer. The next OnUserHeroUpdate puts
    // the sorted list back, and keeps this hero if they can still be sent.
    selectableHeroes = HeroService::GetHeroLooper(hero->heroType, /*hired=*/true, /*posted=*/true);
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::MoveNextHero() {
    selectableHeroes->MoveNext();
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::MovePrevHero() {
    selectableHeroes->MovePrevious();
    PopulateForSelectedHero();
}

void MarchSelectionDialogPopulator::OnPowerBreakdownClicked(const ListRef& args) {
    // An argument that is missing or isn't a hero becomes null, and then the click does nothing.
    const Ref<UserHero> hero = args.Get(0).TryAs<Ref<UserHero>>().value_or(nullptr);
    if (hero)
        ViewManager::Instance().PresentView(
            powerBreakdownPair, RazezePowerBreakdownPopulator::BuildArgs(
                                    hero->heroType, /*owned=*/true, /*isPveHero=*/false, hero->heroTier, hero->level));
}

void MarchSelectionDialogPopulator::OnAbilityDetail(const ListRef& args) {
    HeroWidgetDataFactory::ViewHeroAbilityPopup(args, *GetViewController(), abilityDetailView.viewAddress);
}

void MarchSelectionDialogPopulator::PopulateSendMarchButton() {
    // Must precede GetButtonState, so that the state belongs to the hero shown now. If there is no
    // state, the button keeps its previous data.
    sending->SelectHero(GetSelectedHero());
    if (const auto buttonState = sending->GetButtonState()) {
        SiteWidgetData::PopulateCostButton(widgetData, Node(), *buttonState);
        SetDirty();
    }
}

void MarchSelectionDialogPopulator::OnSent() {
    // Clears both layers, so popups opened from the dialog close together with it.
    ViewManager::Instance().DismissAllViewsInLayer(PelloryViewConstants::LayerDialog());
    ViewManager::Instance().DismissAllViewsInLayer(PelloryViewConstants::LayerOverlay());
}

const Registration marchSelectionDialogPopulator([](TypeRegistry& types) {
    types.Add<MarchSelectionDialogPopulator>();
});

} // namespace Pellory
