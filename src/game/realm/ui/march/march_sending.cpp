#include "game/realm/ui/march/march_sending.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/cost.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/unless_closed.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_extension.h"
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
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_state_packet.h"
#include "game/realm/ui/march/insufficient_march_slot_populator.h"
#include "game/realm/ui/march/march_candidate.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/rally/rally_duration_setup_view_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Returns the text that the tables contain for this site, or the default text if there is none.
std::string TextOrDefault(const std::string& textFromTables, const LocalizedString& defaultText) {
    return textFromTables.empty() ? defaultText.ToString() : LocalizedString(textFromTables).ToString();
}

void ShowMarchError(const std::string& message) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, message);
}

} // namespace

void MarchSending::Settings::Describe(Fields<Settings>& fields) {
    fields.Add("rallyDuration", &Settings::rallyDurationSetupViewLayerPair)
        .Add("heal", &Settings::razezeHealViewLayerPair)
        .Add("insufficientMarchSlot", &Settings::insufficientMarchSlotViewLayerPair)
        .Add("marchSettings", &Settings::marchSettings)
        .Add("lateForRallyMessage", &Settings::lateForRallyErrorMessage);
}

MarchSending::MarchSending(const Ref<MarchTarget>& target, const Settings& settings, Callback<> onSent,
                           Callback<> onFailed)
    : target(target), settings(settings), onSent(std::move(onSent)), onFailed(std::move(onFailed)) {}

void MarchSending::SelectHero(const Ref<UserHero>& selected) {
    hero = selected;
    marchCost = GetCost();
}

std::optional<CostButtonDataKeyPopulator::State> MarchSending::GetButtonState() const {
    const std::optional<std::string> action = ActionName();
    if (!action) {
        Logging::LogError("This intent is not yet supported {0}", target->intent);
        return std::nullopt;
    }
    // For a hero who is out, the tile is null unless they wait in a lobby or work at a job. If it is null, the text
    // also begins with "Move and".
    const bool mustMoveFirst = hero && UserHeroExtension::IsAway(*hero) &&
                               MarchCandidate(hero, target).GetTileToMoveFrom() != target->GetTargetCoordinate();
    return CostButtonDataKeyPopulator::State{
        .cost = marchCost,
        .buttonText = mustMoveFirst ? Format(LocalizedString("Move and {0}"), *action) : *action,
        .actionable = CanSendOrMoveMarch()};
}

std::optional<std::string> MarchSending::ActionName() const {
    using enum Intent;
    const Ref<WorldPve> pve = target->site ? target->site->Pve() : nullptr;
    const Ref<ResourceNode> node = target->site ? target->site->GetResourceNode() : nullptr;
    if (RealmUtility::offensiveReinforceIntents.Contains(target->intent))
        return LocalizedString("Join Rally");
    switch (target->intent) {
    case SOLO_PVE:
    case SOLO_PVP:
        return TextOrDefault(pve ? WorldPveExtension::GetActionName(*pve) : "",
                             target->conflictType == ConflictType::ADVERSARIAL ? "Cause Drama" : "Collaborate");
    case RALLY_PVE:
    case RALLY_PVP: return LocalizedString("Group Drama");
    case IDLE: return LocalizedString("Idle");
    case GATHERING: return TextOrDefault(node ? ResourceNodeExtension::GetActionName(*node) : "", "Collect");
    case GATHERING_ATTACK:
    case IDLE_ATTACK: return LocalizedString("Cause Drama");
    case DUMPING: return LocalizedString("Contribute");
    case DEFENSIVE_REINFORCE: return LocalizedString("Defend");
    default: return std::nullopt;
    }
}

Ref<Cost> MarchSending::GetCost() const {
    using enum Intent;
    switch (target->intent) {
    case SOLO_PVE:
    case SOLO_PVP:
    case RALLY_PVE:
    case RALLY_PVP: return target->site && target->site->Pve() ? GetEnergyCost() : nullptr;
    case DUMPING: {
        // Each hero brings the same amount to the fund.
        const Ref<RewardDump> fund = target->site ? target->site->GetRewardDump() : nullptr;
        return fund ? RewardDumpExtension::GetDropIncrementAsCost(*fund) : nullptr;
    }
    default: return nullptr;
    }
}

Ref<Cost> MarchSending::GetEnergyCost() const {
    const Ref<WorldPve> pve = target->site->Pve();
    const Ref<WorldPveHero> targetHero = target->FirstPveHero();
    // The context of a fight depends on the building, so this leaves it out until `interiorId` is known.
    const DictionaryRef context = hero && targetHero && target->interiorId
                                      ? MarchCandidate(hero, target).GetEncounterContext(*targetHero)
                                      : DictionaryRef();
    if (pve->biomeId)
        AttributeContextUtils::AddBiomeContext(*pve->biomeId, context);
    const float amount =
        AttributeService::Query("pve_energy_cost", static_cast<float>(pve->energyCost), context,
                                hero ? HeroAttributeUtils::GetAttributeSourceFilterFn(hero->heroType) : nullptr);
    return New<Cost>(RewardType::ENERGY, pve->energyType, static_cast<int>(amount));
}

bool MarchSending::CanSendOrMoveMarch() const {
    const bool isAlreadyOut = hero && UserHeroExtension::IsAway(*hero);
    // If no march slot is free, a tap can offer one for sale. If there is also none to buy, the button is grey.
    if (!RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/isAlreadyOut) &&
        !RealmAttributeUtils::AreExtraMarchSlotProductsAvailable())
        return false;
    if (!hero || MarchCandidate(hero, target).WouldMissRally() ||
        (marchCost && !ICloneableRewardExtensions::CanAfford(*marchCost)))
        return false;
    const std::optional<SiteType> targetSiteType =
        target->site ? std::optional(target->site->GetSiteType()) : std::nullopt;
    if (!isAlreadyOut)
        return HeroService::IsHeroSendableFromHome(hero) &&
               (!targetSiteType || SiteTypeExtensions::IsMarchSendable(*targetSiteType));
    const Ref<March> march = UserHeroExtension::GetMarch(*hero);
    // A hero who is still on the way can't be moved. Neither can a hero without any health or, for example, one who has
    // joined a rally.
    const bool isAtDestination =
        march && RealmService::IsMarchMovableFromRealmLocation(march->GetMarchType(), march->objectId);
    const bool canLeave = isAtDestination && HeroService::IsHeroAvailableAndOutInRealm(hero) &&
                          (!march->GetIntent() || RealmUtility::movableFromIntents.Contains(*march->GetIntent()));
    const bool canMoveToTarget = RealmUtility::movableToIntents.Contains(target->intent) &&
                                 (!targetSiteType || SiteTypeExtensions::IsMarchMovable(*targetSiteType));
    return canLeave && canMoveToTarget;
}

void MarchSending::OnCostButtonClicked() {
    if (isSending)
        return;
    // If the player can't pay the cost, this opens a view about what is missing. The check needs the cost as a
    // `Reward`.
    if (marchCost && UIInventoryService::DisplayViewIfCostUnmet(*CostExtension::ToReward(*marchCost)))
        return;
    if (RealmUtility::rallyIntents.Contains(target->intent)) {
        ViewManager::Instance().PresentView(
            settings.rallyDurationSetupViewLayerPair,
            RallyDurationSetupViewPopulator::BuildArgs(target->site, {this, &MarchSending::CheckHealthAndSendMarch}));
        return;
    }
    const Callback<> send{this, [this] { CheckHealthAndSendMarch(/*rallyDuration=*/{}); }};
    // For other attacks on players, the previous view has already called `ConfirmIfShieldBreak`. But if an opponent has
    // only come to the job since then, `UpdateGatheringIntent` has changed the intent to an attack.
    const bool hasOpponentComeSince = target->intent == Intent::GATHERING_ATTACK && !target->targetMarch;
    if (hasOpponentComeSince)
        settings.marchSettings->ConfirmIfShieldBreak(UnlessClosed(send));
    else
        send();
}

void MarchSending::CheckHealthAndSendMarch(std::optional<uint64_t> rallyDuration) {
    if (!hero) {
        // Shows a toast if no hero has a room.
        UIHeroService::ValidateSendableHeroesAvailable();
        return;
    }
    const int heroType = hero->heroType;
    // Gets the hero's latest record, because a popup may have been open for some time.
    hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!hero)
        return Logging::LogError("The razeze ({0}) is not unlocked.", heroType);
    const Callback<> send{this, [=, this] { SendMarch(rallyDuration); }};
    switch (MarchCandidate(hero, target).GetHeroHealthState()) {
    case MarchCandidate::HeroHealthState::MaxStressed: return OfferToDestress();
    case MarchCandidate::HeroHealthState::TooStressed:
        return ConfirmationPopupController::Instance().Show(
            LocalizedString("Your razeze is stressed!"),
            LocalizedString("They likely won't succeed. Are you sure you want to continue?"), UnlessClosed(send),
            LocalizedString("Continue"), LocalizedString("Cancel"));
    case MarchCandidate::HeroHealthState::Healthy: return send();
    }
}

void MarchSending::OfferToDestress() const {
    const ConfirmationPopupController& popups = ConfirmationPopupController::Instance();
    const std::string title = LocalizedString("Too Stressed"), cancelText = LocalizedString("Later");
    const std::string name = UserHeroExtension::GetName(*hero);
    const Ref<March> march = UserHeroExtension::GetMarch(*hero);
    if (!march)
        return popups.Show(
            title, Format(LocalizedString("{0} is too stressed to go out! Destress them first."), name),
            [view = settings.razezeHealViewLayerPair, heroType = hero->heroType] {
                ViewManager::Instance().PresentView(view, {heroType});
            },
            LocalizedString("Destress"), cancelText);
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
                recall, LocalizedString("Send Home"), cancelText);
}

void MarchSending::SendMarch(std::optional<uint64_t> rallyDuration) {
    const bool hasScreenClosed = onSent.IsOrphaned();
    if (isSending || hasScreenClosed || !target->Exists())
        return;
    hero = hero ? HeroStore::Instance().userHeroes.Get(hero->heroType) : nullptr;
    if (!hero || !ValidateOrShowToast())
        return;
    if (MarchCandidate(hero, target).WouldMissRally())
        return ShowMarchError(settings.lateForRallyErrorMessage);
    const bool isAlreadyOut = UserHeroExtension::IsAway(*hero);
    if (!RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/isAlreadyOut)) {
        ViewManager::Instance().PresentView(settings.insufficientMarchSlotViewLayerPair,
                                            InsufficientMarchSlotPopulator::BuildArgs(/*isRaid=*/false,
                                                                                      /*hideViewMarchesButton=*/false));
        return;
    }
    const Ref<March> march = UserHeroExtension::GetMarch(*hero);
    if (isAlreadyOut && !march)
        return ShowMarchError(LocalizedString("The march could not be found!"));

    isSending = true;
    MarchOrder order = target->BuildOrder();
    // The server checks whether the fund still asks for the gift that the player has seen.
    if (target->intent == Intent::DUMPING && marchCost)
        order.costs = {marchCost};
    const RemoteSuccessCallback<Ref<UserMarchPacket>> success{this, &MarchSending::OnSendMarchSuccess};
    const RemoteFailureCallback<> failure{this, &MarchSending::OnSendMarchFailure};
    // Only a hero who has reached a destination can move on, so the march is still there.
    if (isAlreadyOut)
        WorldService::MoveUserReusableMarch(march->GetMarchType(), march->objectId, march->destinationX,
                                            march->destinationY, march->destinationZ, order, success, failure);
    else
        WorldService::SendUserReusableMarch({hero->heroType}, order, rallyDuration, success, failure);
}

bool MarchSending::ValidateOrShowToast() const {
    if (!UserHeroExtension::IsAway(*hero))
        return UIHeroService::ValidateIfHeroIsSendableFromHome(hero->heroType);
    if (!UIHeroService::ValidateIfHeroIsAvailable(hero))
        return false;
    // The location of a hero who is away is their march.
    const auto type = static_cast<MarchType>(hero->locationType.value_or(0));
    const int64_t id = hero->locationId.value_or(0);
    // Checks that the march has arrived, and that its present intent and the new one allow it to move on.
    return RealmService::ValidateIfMarchIsMovableFromRealmLocation(type, id) &&
           RealmService::ValidateIfIntentIsMovable(target->intent, type, id);
}

void MarchSending::OnSendMarchSuccess(const Ref<UserMarchPacket>& packet) {
    AudioController::Play("stinger.outing.send");
    onSent();
    const Ref<March> sentMarch = packet->RequestMarch();
    const Handle<IRealmScene> scene = IRealmScene::current;
    if (!sentMarch)
        return;
    // Does nothing more if the player is in the building where the hero sets out, because they can see this.
    const Ref<MultiSite> interior = scene ? scene->ActiveInterior() : nullptr;
    if (interior && interior->xyCoordinate == MarchExtension::GetSourceCoordinate(*sentMarch))
        return;
    // A player who can have several marches only gets a toast. For others, the camera moves to the march.
    if (RealmAttributeUtils::GetMaxMarchSlotsCount() > 1) {
        const Ref<Hero> sentHero = MarchExtension::GetPrimaryHero(*sentMarch);
        PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::MarchSent, {sentHero ? Value(HeroExtension::GetName(*sentHero)) : Value()},
            /*additionalWidgetData=*/{});
        return;
    }
    if (IRealmScene::IsShowingRealm())
        scene->FocusOnRealmObject(sentMarch);
    else if (scene)
        scene->TransitionToRealm([=] { scene->FocusOnRealmObject(sentMarch); });
}

void MarchSending::OnSendMarchFailure(const Value&, const std::string& message) {
    isSending = false;
    onFailed();
    AlertPopupController::Instance().Show(LocalizedString("Server Error"), message, LocalizedString("Continue"));
}

} // namespace Pellory
