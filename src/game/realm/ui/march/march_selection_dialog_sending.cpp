/*
 * Decides the text, the price and the state of the send button, and takes a tap on it through to
 * the server call and its answer. A tap passes OnCostButtonClicked, for rallies a popup that asks
 * for the duration, then CheckHealthAndSendMarch and SendMarch, which either moves a march that is
 * already out or creates a new one. Popups can stay open between these steps, so SendMarch checks
 * everything again. `marchCost` is set while the button is filled and read by the later steps.
 * `isSending` blocks further taps from the moment of the call, and a failure clears it.
 */
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/cost.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/common/ui/rewards/cost_button_data_key_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_state_packet.h"
#include "game/realm/ui/march/insufficient_march_slot_populator.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/rally/rally_duration_setup_view_populator.h"
#include "ui/views/view_manager.h"

// The button, and what it does.

namespace Pellory {
namespace {

using Owned = UserHeroExtension;

// Prefers the text that the target brings along and falls back to the common one if that is empty:
// "" with "Collect" gives "Collect".
std::string Either(const std::string& ownText, const LocalizedString& common) {
    return ownText.empty() ? common.ToString() : LocalizedString(ownText).ToString();
}

void ShowMarchError(const std::string& message) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, message);
}

} // namespace

void MarchSelectionDialogPopulator::PopulateSendMarchButton() {
    // Cleared first, so that an unsupported intent doesn't leave the price of an earlier hero or
    // intent behind for the tap to charge.
    marchCost = nullptr;
    const Ref<UserHero> hero = GetSelectedHero();
    const std::optional<SendButton> button = SendButtonFor(hero);
    if (!button)
        return Logging::LogError("This intent is not yet supported {0}", intent);
    // Has to be set before CanSendOrMoveMarch is called below, because that checks whether the
    // player can afford `marchCost`.
    marchCost = button->cost;
    // Only a hero who is already out, and not on the target's tile, has to travel first. For them
    // "Idle" becomes "Move and Idle"; on the same tile it stays "Idle".
    const bool isElsewhere = movingExistingMarch && currentSelectedHeroLocation != GetTargetCoordinate();
    const std::string text = isElsewhere ? Format(LocalizedString("Move and {0}"), button->text) : button->text;
    New<CostButtonDataKeyPopulator>(widgetData, "", "cost_button_data", &Node(),
                                    Callback<>(this, &MarchSelectionDialogPopulator::SetDirty),
                                    CostButtonDataKeyPopulator::State{
                                        .cost = marchCost, .buttonText = text, .actionable = CanSendOrMoveMarch(hero)})
        ->Populate();
}

// An empty result means that the intent isn't supported. A button without a cost is something
// else: it works and is free.
std::optional<MarchSelectionDialogPopulator::SendButton>
MarchSelectionDialogPopulator::SendButtonFor(const Ref<UserHero>& hero) const {
    using enum Intent;
    // These three are null if there is no site, as when the target is just a march. The cases
    // below then use the common texts and no cost.
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    const Ref<ResourceNode> node = targetSite ? targetSite->GetResourceNode() : nullptr;
    const Ref<RewardDump> dump = targetSite ? targetSite->GetRewardDump() : nullptr;
    // Tested before the switch, so an intent in this set gets this text whatever the cases below
    // say.
    if (RealmUtility::offensiveReinforceIntents.Contains(intent))
        return SendButton{LocalizedString("Join Rally")};
    switch (intent) {
    case SOLO_PVE:
    case SOLO_PVP:
        // Without a `WorldPve` the text depends on the conflict type and the action is free. With
        // one, its own action name wins and energy is charged.
        return SendButton{Either(pve ? WorldPveExtension::GetActionName(*pve) : "",
                                 conflictType == ConflictType::ADVERSARIAL ? "Cause Drama" : "Collaborate"),
                          pve ? GetEnergyCost(hero) : nullptr};
    case RALLY_PVE:
    case RALLY_PVP: return SendButton{LocalizedString("Group Drama"), pve ? GetEnergyCost(hero) : nullptr};
    case IDLE: return SendButton{LocalizedString("Idle")};
    case GATHERING: return SendButton{Either(node ? ResourceNodeExtension::GetActionName(*node) : "", "Collect")};
    case GATHERING_ATTACK:
    case IDLE_ATTACK: return SendButton{LocalizedString("Cause Drama")};
    case DUMPING:
        return SendButton{LocalizedString("Contribute"),
                          dump ? RewardDumpExtension::GetDropIncrementAsCost(*dump) : nullptr};
    case DEFENSIVE_REINFORCE: return SendButton{LocalizedString("Defend")};
    default: return std::nullopt;
    }
}

// Requires a target site with a `WorldPve`, which it reads without a check. SendButtonFor makes
// sure of that before each call.
Ref<Cost> MarchSelectionDialogPopulator::GetEnergyCost(const Ref<UserHero>& hero) const {
    const Ref<WorldPve> pve = targetSite->Pve();
    const Ref<WorldPveHero> foe = FirstPveHero();
    // The encounter counts only when the hero, the opponent and the interior are all known. Until
    // then the price is queried without it, so it can change once the missing part arrives.
    const ValueDictionary context = hero && foe && interiorId ? GetEncounterContext(*hero, *foe) : ValueDictionary();
    if (pve->biomeId)
        AttributeContextUtils::AddBiomeContext(*pve->biomeId, context);
    // The base cost goes in as a float, since attributes may scale it to a fraction. Without a
    // hero no source filter is applied.
    const float amount =
        AttributeService::Query("pve_energy_cost", static_cast<float>(pve->energyCost), context,
                                hero ? HeroAttributeUtils::GetAttributeSourceFilterFn(hero->heroType) : nullptr);
    // The cast drops the fraction instead of rounding: 7.9 becomes 7.
    return New<Cost>(RewardType::ENERGY, pve->energyType, static_cast<int>(amount));
}

bool MarchSelectionDialogPopulator::CanSendOrMoveMarch(const Ref<UserHero>& hero) const {
    // Without a free slot a tap offers more of them.
    if (!RealmService::AreMarchSlotsAvailable(movingExistingMarch) &&
        !RealmAttributeUtils::AreExtraMarchSlotProductsAvailable())
        return false;
    // Also protects the lines below, which dereference `hero`. A null `marchCost` means that there
    // is nothing to pay.
    if (!hero || isMarchLate || (marchCost && !ICloneableRewardExtensions::CanAfford(*marchCost)))
        return false;
    // A hero at home needs a site type that accepts new marches, while one who is out needs a type
    // that accepts moved ones. Without a site that condition is skipped in both cases.
    if (!movingExistingMarch)
        return HeroService::IsHeroSendableFromHome(hero) &&
               (!targetSite || SiteTypeExtensions::IsMarchSendable(targetSite->GetSiteType()));
    const Ref<March> march = Owned::GetMarch(*hero);
    // Both ends of the move are checked: the new intent must be one that can be moved to, and the
    // current intent one that can be left. A march without an intent passes the second test.
    return march && HeroService::IsHeroAvailableAndOutInRealm(hero) &&
           RealmService::IsMarchMovableFromRealmLocation(march->GetMarchType(), march->objectId) &&
           (!targetSite || SiteTypeExtensions::IsMarchMovable(targetSite->GetSiteType())) &&
           RealmUtility::movableToIntents.Contains(intent) &&
           (!march->GetIntent() || RealmUtility::movableFromIntents.Contains(*march->GetIntent()));
}

void MarchSelectionDialogPopulator::OnCostButtonClicked() {
    if (isSending)
        return;
    const Callback<> refresh{this, &MarchSelectionDialogPopulator::PopulateSendMarchButton};
    // If a view for the missing cost opens, the tap ends here. The callback merely fills the
    // button again, so the player has to tap once more to send.
    if (marchCost &&
        UIInventoryService::DisplayViewIfCostUnmet(*CostExtension::ToReward(*marchCost), {}, [refresh] { refresh(); }))
        return;
    // A rally needs a duration first. The popup gets CheckHealthAndSendMarch as its callback, so
    // the tap continues there with the chosen value.
    if (RealmUtility::rallyIntents.Contains(intent)) {
        ViewManager::Instance().PresentView(
            rallyDurationSetupViewLayerPair,
            RallyDurationSetupViewPopulator::BuildArgs(
                targetSite, {this, &MarchSelectionDialogPopulator::CheckHealthAndSendMarch}));
        return;
    }
    // The empty argument stands for no rally duration.
    CheckHealthAndSendMarch({});
}

void MarchSelectionDialogPopulator::CheckHealthAndSendMarch(std::optional<uint64_t> rallyDuration) {
    const Ref<UserHero> selected = GetSelectedHero();
    if (!selected) {
        UIHeroService::ValidateSendableHeroesAvailable();
        return;
    }
    // Reads the hero from the store again, because the record in the list of selectable heroes may
    // be older.
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(selected->heroType);
    if (!hero)
        return Logging::LogError("The razeze ({0}) is not unlocked.", selected->heroType);
    // Weak, since whoever closes the screen has thought better of it.
    const Callback<> send{this, [=, this] { SendMarch(rallyDuration); }};
    // Only the healthy state sends at once. The middle state sends after the player confirms, and
    // the highest one never sends but offers rest instead.
    switch (heroHealthState) {
    case HeroHealthState::MaxStressed: return OfferRest(*hero);
    case HeroHealthState::TooStressed:
        return ConfirmationPopupController::Instance().Show(
            LocalizedString("Your razeze is stressed!"),
            LocalizedString("They likely won't succeed. Are you sure you want to continue?"), [send] { send(); },
            LocalizedString("Continue"), LocalizedString("Cancel"));
    case HeroHealthState::Healthy: return send();
    }
}

// A hero without a march can go straight to the view for destressing. One who is out has to be
// recalled first, and the player destresses them in a separate step.
void MarchSelectionDialogPopulator::OfferRest(const UserHero& hero) const {
    const ConfirmationPopupController& popups = ConfirmationPopupController::Instance();
    const std::string title = LocalizedString("Too Stressed"), later = LocalizedString("Later");
    const std::string name = Owned::GetName(hero);
    const Ref<March> march = Owned::GetMarch(hero);
    if (!march)
        return popups.Show(
            title, Format(LocalizedString("{0} is too stressed to go out! Destress them first."), name),
            [view = razezeHealViewLayerPair, heroType = hero.heroType] {
                ViewManager::Instance().PresentView(view, {heroType});
            },
            LocalizedString("Destress"), later);
    // Holds just the march, and the handlers inside capture nothing, so the recall and its answer
    // work after the dialog has closed.
    const auto recall = [march] {
        WorldService::RecallUserMarch(
            march->GetMarchType(), march->objectId,
            [](const Value&) { AudioController::Play("stinger.outing.recall"); },
            [](const Value&, const std::string& message) {
                PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchRecallError, message);
            });
    };
    popups.Show(title,
                Format(LocalizedString("{0} is too stressed to go out! Send them home and destress them first."), name),
                recall, LocalizedString("Send Home"), later);
}

void MarchSelectionDialogPopulator::SendMarch(std::optional<uint64_t> rallyDuration) {
    const Ref<UserHero> selected = GetSelectedHero();
    // Becomes null if nothing is selected or the store no longer has the hero. IsValidToSend
    // receives it in that form.
    const Ref<UserHero> hero = selected ? HeroStore::Instance().userHeroes.Get(selected->heroType) : nullptr;
    // While a question was open the target may have gone, or the first of two taps may have been heard.
    if (isSending || (!targetSite && !targetMarch) || !IsValidToSend(hero))
        return;
    if (isMarchLate)
        return ShowMarchError(lateForRallyErrorMessage);
    // Slots may have run out since the button was filled. This returns before `isSending` is set,
    // so the player can tap again after getting another slot.
    if (!RealmService::AreMarchSlotsAvailable(movingExistingMarch)) {
        ViewManager::Instance().PresentView(insufficientMarchSlotViewLayerPair,
                                            InsufficientMarchSlotPopulator::BuildArgs(false, false));
        return;
    }
    const Ref<March> march = Owned::GetMarch(*hero);
    // Must be checked before `isSending` is set. Returning later, without a call whose failure
    // could clear it, would leave the button blocked.
    if (movingExistingMarch && !march)
        return ShowMarchError(LocalizedString("The march could not be found!"));

    // The selection stays as it is while the order is under way.
    isSending = true;
    // Otherwise the hero's own departure would trigger an update and select somebody else.
    // OnSendMarchFailure starts observing again.
    heroObservations.Clear();
    if (movingExistingMarch)
        MoveMarch(*march);
    else
        CreateMarch(*hero, rallyDuration);
}

void MarchSelectionDialogPopulator::MoveMarch(const March& march) {
    // The coordinates here are the march's present destination. The new one is inside the order.
    WorldService::MoveUserReusableMarch(march.GetMarchType(), march.objectId, march.destinationX, march.destinationY,
                                        march.destinationZ, OrderForTarget(),
                                        {this, &MarchSelectionDialogPopulator::OnSendMarchSuccess},
                                        {this, &MarchSelectionDialogPopulator::OnSendMarchFailure});
}

void MarchSelectionDialogPopulator::CreateMarch(const UserHero& hero, std::optional<uint64_t> rallyDuration) {
    WorldService::SendUserReusableMarch({hero.heroType}, OrderForTarget(), rallyDuration,
                                        {this, &MarchSelectionDialogPopulator::OnSendMarchSuccess},
                                        {this, &MarchSelectionDialogPopulator::OnSendMarchFailure});
}

// Asks much the same as CanSendOrMoveMarch, but through the validating functions and at the moment
// of sending, since the state may have changed while a popup was open. A missing hero is passed on
// as type 0 in the first case.
bool MarchSelectionDialogPopulator::IsValidToSend(const Ref<UserHero>& hero) const {
    if (!movingExistingMarch)
        return UIHeroService::ValidateIfHeroIsSendableFromHome(hero ? hero->heroType : 0);
    if (!UIHeroService::ValidateIfHeroIsAvailable(hero))
        return false;
    // A hero who is out carries the type and id of their march as their location. Missing values
    // become 0.
    const auto type = static_cast<MarchType>(hero->locationType.value_or(0));
    const int64_t id = hero->locationId.value_or(0);
    return RealmService::ValidateIfMarchIsMovableFromRealmLocation(type, id) &&
           RealmService::ValidateIfIntentIsMovable(intent, type, id);
}

MarchOrder MarchSelectionDialogPopulator::OrderForTarget() const {
    const RealmKey target = GetTargetKey();
    const RealmCoordinate tile = GetTargetCoordinate();
    MarchOrder order{.targetType = target.objectType,
                     .targetId = target.objectId,
                     .targetX = tile.x,
                     .targetY = tile.y,
                     .targetZ = TargetZ(),
                     .intent = intent};
    if (targetMarch)
        order.targetMarchId = targetMarch->objectId;
    // Joining a rally implies that `targetMarch` is set, so it is read without a check here.
    const auto rally = isJoiningOffensiveRally ? targetMarch->RallyActivityType() : std::nullopt;
    // Both activity fields are filled together or not at all: a rally type without an entry in the
    // table leaves them out.
    if (const auto* model = rally ? Activity::ACTIVITY_MODEL_TYPES.Find(*rally) : nullptr) {
        order.activityModelType = *model;
        order.activityModelId = targetMarch->TargetActivityId();
    }
    // Only contributions carry their cost in the order. The energy price that the button shows for
    // other intents isn't sent along.
    if (intent == Intent::DUMPING && marchCost)
        order.costs = {marchCost};
    return order;
}

void MarchSelectionDialogPopulator::OnSendMarchSuccess(const Ref<UserMarchPacket>& packet) {
    // The sound and the steps after closing the views happen even if the dialog is gone, because
    // the march has started either way.
    AudioController::Play("stinger.outing.send");
    // The player may have closed the screen meanwhile, and be busy with another.
    if (!IsDestroyed()) {
        ViewManager::Instance().DismissAllViewsInLayer(PelloryViewConstants::LayerDialog());
        ViewManager::Instance().DismissAllViewsInLayer(PelloryViewConstants::LayerOverlay());
    }
    const Ref<March> march = packet->RequestMarch();
    const Handle<IRealmScene> scene = IRealmScene::current;
    if (!march)
        return;
    const Ref<MultiSite> interior = scene ? scene->ActiveInterior() : nullptr;
    // The player is looking at the interior that the march sets out from, so the view stays there.
    if (interior && interior->xyCoordinate == MarchExtension::GetSourceCoordinate(*march))
        return;
    // With several slots, say 3, the player gets a toast and can go on sending. With a single slot
    // the camera follows the march instead.
    if (RealmAttributeUtils::GetMaxMarchSlotsCount() > 1) {
        const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchSent, {hero ? Value(hero->name) : Value()},
                                                          {});
        return;
    }
    if (IRealmScene::IsShowingRealm())
        scene->FocusOnRealmObject(march);
    else if (scene)
        scene->TransitionToRealm([=] { scene->FocusOnRealmObject(march); });
}

void MarchSelectionDialogPopulator::OnSendMarchFailure(const Value&, const std::string& message) {
    // Cleared before the heroes are updated, so the dialog accepts taps again by the time the
    // button is refilled.
    isSending = false;
    if (!IsDestroyed()) {
        ObserveHeroes();
        // Catches up on changes that were missed while the heroes weren't observed.
        OnUserHeroUpdate();
    }
    // Shown even if the dialog has been closed, since the player would otherwise believe that the
    // hero is on the way.
    AlertPopupController::Instance().Show(LocalizedString("Server Error"), message, LocalizedString("Continue"));
}

} // namespace Pellory
