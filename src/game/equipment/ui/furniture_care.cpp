/*
 * Carries out the upgrade and the recycling of a piece as chains of steps, with popups and service
 * calls between them. `Upgrade` checks the rules, asks for confirmation if the wearer could no
 * longer use the piece, and hands over to `SendUpgrade`, which makes the call. `Recycle` asks once
 * or twice and then sells. Time can pass while a popup is open, so both chains carry the instance
 * id and look the piece up again before the call. `isUpgrading` keeps a second upgrade from being
 * sent while one is under way.
 */
#include "game/equipment/ui/furniture_care.h"

#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/audio/audio_controller.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

using Track = EquipmentProgressionType;
using PieceRef = Ref<UserEquipmentInstance>;
using Pieces = UserEquipmentInstanceExtension;

PieceRef FindOwnPiece(int64_t instanceId) {
    return EquipmentStore::Instance().userEquipmentInstances.Get(instanceId);
}

/// A higher level or tier of the piece can require a higher level of the hero or room that uses it.
bool MustBeTakenOff(const UserEquipmentInstance& piece, const UserEquipmentInstance& improvedPiece) {
    // The order matters: the attached entity's type and id are optional and are dereferenced here,
    // so `IsEquipped` has to rule out a piece without a wearer first.
    return Pieces::IsEquipped(piece) &&
           !Pieces::IsEligibleToEquip(improvedPiece, *piece.attachedEntityType,
                                      static_cast<int>(*piece.attachedEntityId), piece.attachedSlotId);
}

} // namespace

void FurnitureCare::Describe(Fields<FurnitureCare>& fields) {
    using Self = FurnitureCare;
    fields.Add("levelUpWarning", &Self::levelUpWillUnequipWarning)
        .Add("tierUpWarning", &Self::tierUpWillUnequipWarning)
        .Add("recycleConfirmation", &Self::recycleConfirmationTemplate)
        .Add("recycleLastWarning", &Self::recycleLastFurnitureWarningTemplate)
        .Add("levelUpParticles", &Self::levelUpParticleSystem)
        .Add("tierUpParticles", &Self::tierUpParticleSystem);
}

void FurnitureCare::Upgrade(int64_t instanceId, Track track, const Completion<void(int)>& success) {
    const PieceRef piece = FindOwnPiece(instanceId);
    if (!piece)
        return;
    // The costs are checked later, in `SendUpgrade`.
    std::string reason = PelloryEquipmentExtension::DEFAULT_UPGRADE_FAILURE_STRING;
    // `reason` already holds a general text, so the toast has something to say even if the check
    // sets no reason of its own.
    if (!Pieces::CanUpgradeTrackWithReason(*piece, track, reason, /*ignoreCost=*/true))
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::FurnitureError, reason);

    // The target is fixed before any popup opens. For a piece at level 4 it is 5, and it stays 5
    // however long the player takes to confirm.
    const int targetProgression = Pieces::GetTrackProgression(*piece, track) + 1;
    // Captures copies, including one of `success`, because the popup can run this after `Upgrade`
    // has returned.
    const Completion<> send{this, [=, this] { SendUpgrade(instanceId, track, targetProgression, success); }};
    if (MustBeTakenOff(*piece, *Pieces::GetProgressionPreview(*piece, track, targetProgression)))
        ConfirmationPopupController::Instance().Show(track == Track::A ? *levelUpWillUnequipWarning
                                                                       : *tierUpWillUnequipWarning,
                                                     send, {Pieces::GetName(*piece)});
    else
        send();
}

void FurnitureCare::SendUpgrade(int64_t instanceId, Track track, int targetProgression,
                                const Completion<void(int)>& success) {
    // The piece may have gone while the popup was open, and another upgrade may have started, so
    // both are checked here and not only in `Upgrade`.
    const PieceRef piece = FindOwnPiece(instanceId);
    if (!piece || isUpgrading)
        return;
    const PieceRef improvedPiece = Pieces::GetProgressionPreview(*piece, track, targetProgression);
    // Has to be worked out before the call. Once the upgrade has succeeded, the store can already
    // hold the improved piece, and the difference would be lost.
    const int statusGained = static_cast<int>(EquipmentService::StatusChangeBetweenEquipment(piece, improvedPiece));
    // Clears the flag first, so that `success` sees no upgrade under way and can request the next
    // one.
    const auto onSuccess = [=, this] {
        isUpgrading = false;
        Celebrate(track);
        success(statusGained);
    };
    // If a check fails, for example because the player can't pay, this makes no call and returns false. The server
    // charges the costs in the tables, and the upgrade takes no further resources or experience.
    isUpgrading = UIEquipmentService::ApplyXpAndUpgradeProgressionLevel(
        *piece, track, /*resourceType=*/0, /*amount=*/0, /*expectedTargetXp=*/0, targetProgression, {this, onSuccess},
        {this, [this](const Value&, const std::string&) { isUpgrading = false; }});
}

void FurnitureCare::Celebrate(Track track) const {
    const bool isTier = track == Track::B;
    AudioController::Play(isTier ? "stinger.furniture.tier_up" : "stinger.furniture.level_up");
    // The particles are optional. Without them, the sound alone marks the upgrade.
    if (const Handle<ParticleSystem>& particles = isTier ? tierUpParticleSystem : levelUpParticleSystem)
        particles->Play();
}

void FurnitureCare::Recycle(int64_t instanceId, const Completion<void(const std::vector<Ref<Reward>>&)>& success) {
    const PieceRef piece = FindOwnPiece(instanceId);
    // Inactive furniture is looked up too, so that the player can still recycle it. A missing
    // piece and missing equipment both end in the same early return.
    const Ref<Equipment> equipment = piece ? Pieces::GetEquipmentEvenIfInactive(*piece) : nullptr;
    if (!equipment)
        return;
    const auto sell = [=] {
        const auto onSold = [success](const Ref<RewardCollectingPacket>& packet) {
            AudioController::Play("stinger.furniture.sell");
            success(packet->collectedRewards);
        };
        // Checks again that the player has the piece, because up to two popups have been open
        // since the first lookup.
        if (FindOwnPiece(instanceId))
            UIEquipmentService::Sell(equipment->equipmentType, instanceId, onSold);
    };
    // Both paths end in this popup. With two pieces for the slot it opens directly; with only one,
    // it follows once the player has accepted the warning about the last piece.
    const auto confirm = [=, this] {
        ConfirmationPopupController::Instance().Show(*recycleConfirmationTemplate, sell,
                                                     {/*level=*/piece->aProgression, equipment->name});
    };
    // Before the player confirms the recycling, warns them if they have no other piece for the same slot. Inactive
    // furniture needs no warning, because it can't be put into a slot anyway.
    if (!equipment->active || EquipmentService::GetEquipmentInstanceCount(equipment->equipmentType,
                                                                          equipment->equipability->requiredSlotId) > 1)
        confirm();
    else
        ConfirmationPopupController::Instance().Show(*recycleLastFurnitureWarningTemplate, {this, confirm},
                                                     {equipment->name});
}

const Registration furnitureCare([](TypeRegistry& types) { types.Add<FurnitureCare>(); });

} // namespace Pellory
