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
using Piece = Ref<UserEquipmentInstance>;
using Pieces = UserEquipmentInstanceExtension;

Piece OwnPiece(int64_t instanceId) {
    return EquipmentStore::Instance().userEquipmentInstances.Get(instanceId);
}

bool MustBeTakenOff(const UserEquipmentInstance& piece, const UserEquipmentInstance& raised) {
    return Pieces::IsEquipped(piece) &&
           !Pieces::IsEligibleToEquip(raised, *piece.attachedEntityType, static_cast<int>(*piece.attachedEntityId),
                                      piece.attachedSlotId);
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
    const Piece piece = OwnPiece(instanceId);
    if (!piece)
        return;
    std::string reason = PelloryEquipmentExtension::DEFAULT_UPGRADE_FAILURE_STRING;
    if (!Pieces::CanUpgradeTrackWithReason(*piece, track, reason, true))
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::FurnitureError, reason);

    const int target = Pieces::GetTrackProgression(*piece, track) + 1;
    const Completion<> send{this, [=, this] { SendUpgrade(instanceId, track, target, success); }};
    if (MustBeTakenOff(*piece, *Pieces::GetProgressionPreview(*piece, track, target)))
        ConfirmationPopupController::Instance().Show(track == Track::A ? *levelUpWillUnequipWarning
                                                                       : *tierUpWillUnequipWarning,
                                                     send, {Pieces::GetName(*piece)});
    else
        send();
}

void FurnitureCare::SendUpgrade(int64_t instanceId, Track track, int target, const Completion<void(int)>& success) {
    const Piece piece = OwnPiece(instanceId);
    if (!piece || isUpgrading)
        return;
    const Piece raised = Pieces::GetProgressionPreview(*piece, track, target);
    const int statusGained = static_cast<int>(EquipmentService::StatusChangeBetweenEquipment(piece, raised));
    const auto onSuccess = [=, this] {
        isUpgrading = false;
        Celebrate(track);
        success(statusGained);
    };
    isUpgrading = UIEquipmentService::ApplyXpAndUpgradeProgressionLevel(
        *piece, track, 0, 0, 0, target, {this, onSuccess},
        {this, [this](const Value&, const std::string&) { isUpgrading = false; }});
}

void FurnitureCare::Celebrate(Track track) const {
    const bool isTier = track == Track::B;
    AudioController::Play(isTier ? "stinger.furniture.tier_up" : "stinger.furniture.level_up");
    if (const Handle<ParticleSystem>& particles = isTier ? tierUpParticleSystem : levelUpParticleSystem)
        particles->Play();
}

void FurnitureCare::Recycle(int64_t instanceId, const Completion<void(const std::vector<Ref<Reward>>&)>& success) {
    const Piece piece = OwnPiece(instanceId);
    const Ref<Equipment> record = piece ? Pieces::GetKind(*piece) : nullptr;
    if (!record)
        return;
    const auto sell = [=] {
        const auto onSold = [success](const Ref<RewardCollectingPacket>& packet) {
            AudioController::Play("stinger.furniture.sell");
            success(packet->collectedRewards);
        };
        if (OwnPiece(instanceId))
            UIEquipmentService::Sell(record->equipmentType, instanceId, onSold);
    };
    const auto confirm = [=, this] {
        ConfirmationPopupController::Instance().Show(*recycleConfirmationTemplate, sell,
                                                     {piece->aProgression, record->name});
    };
    // Before the player confirms the recycling, warns them if they have no other piece for the same slot. Inactive
    // furniture needs no warning, because it can't be put into a slot anyway.
    if (!record->active ||
        EquipmentService::GetEquipmentInstanceCount(record->equipmentType, record->equipability->requiredSlotId) > 1)
        confirm();
    else
        ConfirmationPopupController::Instance().Show(*recycleLastFurnitureWarningTemplate, {this, confirm},
                                                     {record->name});
}

const Registration furnitureCare([](TypeRegistry& types) { types.Add<FurnitureCare>(); });

} // namespace Pellory
