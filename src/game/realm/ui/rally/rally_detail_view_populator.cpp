#include "game/realm/ui/rally/rally_detail_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/unless_closed.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/records/other_user.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/rally/reinforcer_info_view_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

// This file finds the objects that belong to the rally, and has the callbacks of the buttons. rally_detail_cells.cpp
// builds the data that the view shows.

namespace Pellory {
namespace {

void ShowToast(ToastType type, const std::string& message) {
    PelloryToastManager::Instance().ShowToastToPlayer(type, message);
}

} // namespace

ListRef RallyDetailViewPopulator::BuildArgs(const Ref<March>& initiatorMarch) {
    return {initiatorMarch};
}

void RallyDetailViewPopulator::RuntimeInitialize() {
    using Self = RallyDetailViewPopulator;
    AddCallback("on_join", &Self::OnJoinClicked);
    AddCallback("on_defend", &Self::OnDefendClicked);
    AddCallback("on_cancel", &Self::OnCancelClicked);
    AddCallback("on_locate", &Self::OnLocateClicked);
    AddCallback("on_razeze_info", &Self::OnRazezeInfo);
    // Keeps track of the reasons why the player can't join, and has the texts that explain them. With `usesAllStates`,
    // a missing text is logged as an error.
    joinButtonState = ActionableButtonStateHandler<NotJoinableState>(notJoinableStateErrors, /*usesAllStates=*/true);
}

void RallyDetailViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, initiatorMarch);
    weAreAttacking = initiatorMarch && initiatorMarch->OwnedByMeOrMyClanMember();
}

void RallyDetailViewPopulator::StartRuntimePopulating() {
    if (!initiatorMarch)
        return DismissView();
    CallNowAndOnChange(&RallyDetailViewPopulator::UpdateAndObserveRealmObjects,
                       KeyIn(RealmStore::Instance().marches, initiatorMarch->Key()));
}

void RallyDetailViewPopulator::StopRuntimePopulating() {
    realmObservations.Clear();
}

void RallyDetailViewPopulator::UpdateAndObserveRealmObjects() {
    RealmStore& store = RealmStore::Instance();
    const Ref<March> current = store.marches.Get(initiatorMarch->Key());
    if (current)
        initiatorMarch = current;
    // Updates `rallyActivity`, `assemblyActivity` and `joinSite`, among others.
    UpdateRealmObjects();
    const bool wasCalledOff = current && current->IsOutbound() && !rallyActivity;
    if (!current || current->Returning() || wasCalledOff)
        return DismissView();

    const ObserverCallback<> refresh{this, &RallyDetailViewPopulator::UpdateAndObserveRealmObjects};
    realmObservations.Clear();
    for (const Ref<Activity>& activity : {rallyActivity, assemblyActivity}) {
        if (activity)
            realmObservations.Observe(KeyIn(store.activities, activity->Key()), refresh);
    }
    // Without a `joinSite`, the store may still lack the site where the rally gathers. This then waits for it.
    if (const auto siteKey = joinSite ? joinSite->Key() : initiatorMarch->SourceSiteKey()) {
        realmObservations.Observe(KeyIn(store.sites, *siteKey), refresh);
        realmObservations.Observe(KeyIn(store.marchesByDestination, *siteKey), refresh);
    }
    UpdateParticipants();
    PopulateView();
    SetDirty();
}

void RallyDetailViewPopulator::UpdateRealmObjects() {
    rallyActivity = initiatorMarch->RallyActivity();
    assemblyActivity = nullptr;
    joinSite = nullptr;
    ourSideInitiatorMarch = nullptr;
    if (weAreAttacking)
        UpdateOurSideOfAttack();
    else
        UpdateOurSideOfDefence();
}

void RallyDetailViewPopulator::UpdateOurSideOfAttack() {
    ourSideInitiatorMarch = initiatorMarch;
    const bool holdsWonder = initiatorMarch->TargetsWonder() && initiatorMarch->IsStationing();
    if (holdsWonder) {
        // While the march is at the wonder, others can reinforce it there.
        joinSite = initiatorMarch->DestinationSite();
    } else if (rallyActivity) {
        // The marches that join a rally wait at its starting point, in an activity that ends when the rally sets out.
        joinSite = initiatorMarch->SourceSite();
        assemblyActivity = rallyActivity->ReinforceActivity();
    }
}

void RallyDetailViewPopulator::UpdateOurSideOfDefence() {
    // Heroes who join the defence go to the site that the enemy's rally attacks.
    joinSite = initiatorMarch->DestinationSite();
    if (!joinSite || !joinSite->OwnedByMeOrMyClanMember() || !joinSite->IsWonderSite())
        return;
    // The enemy attacks a wonder that the crew holds. The march of the wonder's owner leads the defenders, and still
    // has the type with which it was sent to capture the wonder. `ourSideInitiatorMarch` is null until this loop finds
    // that march.
    for (const Ref<March>& march :
         RealmService::GetMarchesToSite(joinSite->Key(), {MarchType::USER_OFFENSIVE_DYNAMIC})) {
        if (!ourSideInitiatorMarch && march->HasOwner() && march->ownerUserId == joinSite->ownerUserId)
            ourSideInitiatorMarch = march;
    }
}

void RallyDetailViewPopulator::UpdateParticipants() {
    marches = RealmService::GetOurJoinedMarchesByUserId(initiatorMarch, /*includeInitiator=*/true).Values();
    for (const Ref<March>& march : marches) {
        if (march->IsRallyInitiator())
            ourSideInitiatorMarch = march;
    }
}

bool RallyDetailViewPopulator::IsOffensive() const {
    return weAreAttacking || (joinSite && joinSite->IsWonderSite());
}

bool RallyDetailViewPopulator::ValidateJoinable() const {
    if (!UIHeroService::ValidateSendableHeroesAvailable()) // Shows a toast if no hero has a room.
        return false;
    const auto error = joinButtonState.GetError();
    if (error)
        ShowToast(ToastType::MarchError, error->errorMessage);
    return !error;
}

void RallyDetailViewPopulator::OnJoinClicked() {
    if (!ValidateJoinable())
        return;
    const Callback<> join{this, &RallyDetailViewPopulator::JoinRally};
    const bool attacksPlayers = initiatorMarch->GetIntent() == Intent::RALLY_PVP || initiatorMarch->TargetsWonder();
    if (attacksPlayers)
        marchSettings->ConfirmIfShieldBreak(UnlessClosed(join), MarchDisplaySetting::ShieldBreakType::DRAMA);
    else
        JoinRally();
}

void RallyDetailViewPopulator::JoinRally() {
    if (const std::optional<Intent> intent = ourSideInitiatorMarch ? GetJoinIntentOrShowToast() : std::nullopt)
        PresentMarchSelection(*intent, ourSideInitiatorMarch);
}

std::optional<Intent> RallyDetailViewPopulator::GetJoinIntentOrShowToast() const {
    const March& leader = *ourSideInitiatorMarch;
    // A march that has reached its target can only be joined at a wonder.
    if (leader.IsStationing())
        return Intent::STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY;
    if (leader.AttackActivityType() == ActivityType::WONDER_CAPTURING)
        return Intent::OFFENSIVE_REINFORCE_WONDER_RALLY;
    const bool isPve = leader.GetIntent() == Intent::RALLY_PVE;
    const bool isUnlocked =
        AttributeService::Query(PelloryAttributeGroups::OFFENSIVE_REINFORCE_RALLY_UNLOCK,
                                /*baseValue=*/0, {{"rally_target_type", isPve ? "pve" : "pvp"}}) > 0;
    if (isUnlocked)
        return isPve ? Intent::OFFENSIVE_REINFORCE_PVE_RALLY : Intent::OFFENSIVE_REINFORCE_PVP_RALLY;
    // The player can't join yet, and the toast says why.
    if (isPve)
        ShowToast(ToastType::OffensiveReinforcePveRallyError, offensiveReinforcePveRallyNotUnlockedErrorMessage);
    else
        ShowToast(ToastType::OffensiveReinforcePvpRallyError, offensiveReinforcePvpRallyNotUnlockedErrorMessage);
    return std::nullopt;
}

void RallyDetailViewPopulator::OnDefendClicked() {
    if (!ValidateJoinable())
        return;
    const Callback<> defend{this, [this] {
                                if (joinSite)
                                    PresentMarchSelection(Intent::DEFENSIVE_REINFORCE, /*targetMarch=*/nullptr);
                            }};
    // A shield also ends when the player helps others to defend.
    marchSettings->ConfirmIfShieldBreak(UnlessClosed(defend), MarchDisplaySetting::ShieldBreakType::DEFEND);
}

void RallyDetailViewPopulator::PresentMarchSelection(Intent intent, const Ref<March>& targetMarch) {
    // `PresentViewInFront` also closes the views that cover the march selection, because they would stay open after the
    // hero has been sent.
    ViewPresentorUtility::PresentViewInFront(
        marchSelectViewLayerPair,
        MarchSelectionDialogPopulator::BuildArgs(joinSite, std::nullopt, intent, targetMarch));
}

void RallyDetailViewPopulator::OnCancelClicked() {
    // Only the leader has this button. If the leader is recalled before the arrival, the rally is called off.
    WorldService::RecallUserMarch(
        initiatorMarch->GetMarchType(), initiatorMarch->objectId,
        [self = Handle<RallyDetailViewPopulator>(this)](const Value&) {
            AudioController::Play("stinger.outing.recall");
            if (self)
                self->DismissView();
        },
        [](const Value&, const std::string& message) { ShowToast(ToastType::MarchRecallError, message); });
}

void RallyDetailViewPopulator::OnLocateClicked(const Ref<RealmObject>& realmObject) {
    ViewManager& views = ViewManager::Instance();
    DismissView();
    views.DismissAllViewsInLayer(PelloryViewConstants::LayerDialog());
    views.DismissAllViewsInLayer(PelloryViewConstants::LayerOverlay());
    const Handle<IRealmScene> scene = IRealmScene::current;
    if (IRealmScene::IsShowingRealm())
        scene->FocusOnRealmObject(realmObject);
    else if (scene)
        scene->TransitionToRealm([=] { scene->FocusOnRealmObject(realmObject); });
}

void RallyDetailViewPopulator::OnRazezeInfo(const Ref<March>& march) {
    tappedMarch = march;
    const auto presentHero = [this, march](const Ref<UserHeroShallow>& hero) {
        // Opens the view only once, even if the player has tapped twice and the hero was therefore requested twice.
        if (tappedMarch != march)
            return;
        tappedMarch = nullptr;
        ViewManager::Instance().PresentView(InFrontOfThisView(reinforcerInfoViewLayerPair),
                                            ReinforcerInfoViewPopulator::BuildArgs(march, hero));
    };
    const Callback<void(Ref<UserHeroShallow>)> onHero{this, presentHero};
    const std::optional<RealmKey> siteKey = march->DestinationSiteKey();
    if (!march->HasOwner() || !siteKey)
        return onHero(nullptr);
    WorldAPI::GetUserHeroesAtLocation(
        {*march->ownerUserId}, siteKey->objectType, siteKey->objectId,
        [onHero, march](const Ref<OtherUsersHeroesInfo>& answer) {
            onHero(MarchExtension::FindHero(*march, answer->otherUsersHeroesShallowStats));
        },
        GetPlayerFacingFailureCallback(), /*retry=*/false);
}

void RallyDetailViewPopulator::Describe(Fields<RallyDetailViewPopulator>& fields) {
    using Self = RallyDetailViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("marchSelection", &Self::marchSelectViewLayerPair)
        .Add("reinforcerInfo", &Self::reinforcerInfoViewLayerPair)
        .Add("marchSettings", &Self::marchSettings)
        .Add("summaryTitle", &Self::summaryCellSectionTitle)
        .Add("participantsTitle", &Self::participantsCellSectionTitle)
        .Add("pveRallyLockedMessage", &Self::offensiveReinforcePveRallyNotUnlockedErrorMessage)
        .Add("pvpRallyLockedMessage", &Self::offensiveReinforcePvpRallyNotUnlockedErrorMessage)
        .Add("errors", &Self::notJoinableStateErrors);
}

const Registration rallyDetailViewPopulator([](TypeRegistry& types) { types.Add<RallyDetailViewPopulator>(); });

} // namespace Pellory
