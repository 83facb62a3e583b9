/*
 * Reads gifts into records and converts them to the objects that describe a reward or a piece of
 * furniture. While a gift is read, `NewGiftFor` selects the record's class from the reward type,
 * because only `EquipmentGiftRequest` has a place for the details of a piece. Those details and
 * the gift then go to `GiftEquipmentInstanceInfoExtension`, which builds display records from
 * them. The conversions store nothing and leave the gift unchanged.
 */
#include "game/groups/records/gift_request.h"

#include "game/common/records/reward.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The `rowVersion` of records that the client creates only to display them. The versions that the server sends are
/// higher.
constexpr int64_t versionOfUnstoredRecord = -1;

// Looks at `reward_type` in the raw data, because the class must be known before there is a record
// to fill. `Describe` binds the same key again to fill `rewardType`.
Ref<GiftRequest> NewGiftFor(const DictionaryRef& data, ReadContext& context) {
    const ReadContext::Step step(context, "reward_type");
    // An empty optional is unequal to `EQUIPMENT`, so data that yields no type gives a plain
    // `GiftRequest`.
    if (FromValue<std::optional<RewardType>>(data.Get("reward_type"), context) == RewardType::EQUIPMENT)
        return New<EquipmentGiftRequest>();
    return New<GiftRequest>();
}

} // namespace

void GiftRequest::Describe(Fields<GiftRequest>& fields) {
    fields.Add("gift_id", &GiftRequest::giftId)
        .Add("user_id", &GiftRequest::userId)
        .Add("to_user_id", &GiftRequest::toUserId)
        .Add("reward_type", &GiftRequest::rewardType)
        .Add("reward_id", &GiftRequest::rewardId)
        .Add("reward_instance_id", &GiftRequest::rewardInstanceId)
        .Add("amount", &GiftRequest::amount)
        .Add("message", &GiftRequest::message)
        .Add("request_date", &GiftRequest::requestDate)
        .Add("confirm_date", &GiftRequest::confirmDate)
        .Add("status", &GiftRequest::status);
    // The record of a furniture gift is an `EquipmentGiftRequest`.
    fields.ChooseAmong<EquipmentGiftRequest>(NewGiftFor);
}

// Carries over the type, the id and the amount only. `rewardInstanceId` is left out, so the result
// doesn't tell which individual piece of furniture is given.
Ref<Reward> GiftRequestExtension::ToReward(const GiftRequest& gift) {
    return New<Reward>(gift.rewardType, gift.rewardId, gift.amount);
}

void GiftEquipmentInstanceInfo::Describe(Fields<GiftEquipmentInstanceInfo>& fields) {
    fields.Add("a_progression", &GiftEquipmentInstanceInfo::aProgression)
        .Add("b_progression", &GiftEquipmentInstanceInfo::bProgression)
        .Add("c_progression", &GiftEquipmentInstanceInfo::cProgression)
        .Add("a_xp", &GiftEquipmentInstanceInfo::aXP)
        .Add("b_xp", &GiftEquipmentInstanceInfo::bXP)
        .Add("c_xp", &GiftEquipmentInstanceInfo::cXP)
        .Add("style_id_override", &GiftEquipmentInstanceInfo::styleIdOverride)
        .Add("attribute_unlocks", &GiftEquipmentInstanceInfo::attributeUnlocks);
}

Ref<UserEquipmentInstance>
GiftEquipmentInstanceInfoExtension::ToUserEquipmentInstance(const Ref<GiftEquipmentInstanceInfo>& info,
                                                            const GiftRequest& gift) {
    // The defaults of a new info stand for an unimproved piece: each progression is 1 and each XP
    // is 0. The second call gets a non-null info, so the recursion ends there.
    if (!info)
        return ToUserEquipmentInstance(New<GiftEquipmentInstanceInfo>(), gift);
    const Ref<UserEquipmentInstance> piece = New<UserEquipmentInstance>();
    // A gift without an instance id gives 0, so different gifts can lead to pieces with the same
    // `instanceId`. Don't use it as a unique key for these records.
    piece->instanceId = gift.rewardInstanceId.value_or(0);
    piece->equipmentId = gift.rewardId;
    piece->aProgression = info->aProgression;
    piece->bProgression = info->bProgression;
    piece->cProgression = info->cProgression;
    piece->aXP = info->aXP;
    piece->bXP = info->bXP;
    piece->cXP = info->cXP;
    piece->styleIdOverride = info->styleIdOverride;
    piece->active = true;
    piece->rowVersion = versionOfUnstoredRecord;
    return piece;
}

// Creates one record for each chosen attribute and files it under its unlock id. For example, the
// entry 12 -> 340 becomes a record with `attributeUnlockId` 12 and `poolItemId` 340 at key 12. A
// null `info` gives an empty dictionary.
Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>
GiftEquipmentInstanceInfoExtension::GetUserEquipmentAttributeUnlocks(const Ref<GiftEquipmentInstanceInfo>& info) {
    Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>> unlocks;
    if (!info)
        return unlocks;
    // For each unlock, the server has chosen one item of a pool.
    for (const auto& [unlockId, poolItemId] : info->attributeUnlocks) {
        const Ref<UserEquipmentAttributeUnlock> unlock = New<UserEquipmentAttributeUnlock>();
        unlock->attributeUnlockId = unlockId;
        unlock->poolItemId = poolItemId;
        unlock->active = true;
        unlock->rowVersion = versionOfUnstoredRecord;
        unlocks.Add(unlockId, unlock);
    }
    return unlocks;
}

// Starts with the fields of `GiftRequest`, so a new field there needs no second entry here.
void EquipmentGiftRequest::Describe(Fields<EquipmentGiftRequest>& fields) {
    fields.Inherit<GiftRequest>().Add("reward_instance_info", &EquipmentGiftRequest::rewardInstanceInfo);
}

void GiftHistoryPacket::Describe(Fields<GiftHistoryPacket>& fields) {
    fields.Add("confirmed_gifts", &GiftHistoryPacket::confirmedGifts)
        .Add("num_confirmed_gifts", &GiftHistoryPacket::numConfirmedGifts);
}

} // namespace Pellory
