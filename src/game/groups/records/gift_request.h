#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;
struct UserEquipmentAttributeUnlock;
struct UserEquipmentInstance;

class GiftRequestStatus {
public:
    static constexpr const char* PENDING = "PENDING";
    static constexpr const char* ACCEPTED = "ACCEPTED";
    static constexpr const char* REJECTED = "REJECTED";
};

/// A gift that the player `userId` offers to the player `toUserId`. If the gift is furniture, the record is an
/// `EquipmentGiftRequest`.
struct GiftRequest : Object {
    int64_t giftId = 0;
    int userId = 0;
    int toUserId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    std::optional<int64_t> rewardInstanceId;
    int64_t amount = 0;
    std::string message;
    int64_t requestDate = 0;
    /// When the gift was accepted or rejected. Null while it is pending.
    std::optional<int64_t> confirmDate;
    std::string status;

    static void Describe(Fields<GiftRequest>& fields);
};

class GiftRequestExtension {
public:
    static Ref<Reward> ToReward(const GiftRequest& gift);
};

/// How far a piece of furniture has been improved. It lets the receiver of a gift see the piece before they own it.
struct GiftEquipmentInstanceInfo : Object {
    int aProgression = 1;
    int bProgression = 1;
    int cProgression = 1;
    int64_t aXP = 0;
    int64_t bXP = 0;
    int64_t cXP = 0;
    std::string styleIdOverride;
    /// The attributes that the server has chosen at random for the piece. The keys are the ids of the piece's
    /// `EquipmentAttributeUnlock`s, and the values are keys in `EquipmentAttributePool::poolItems`.
    Dictionary<int64_t, int64_t> attributeUnlocks;

    static void Describe(Fields<GiftEquipmentInstanceInfo>& fields);
};

/// Creates the records that the equipment screens need to show a gift. If `info` is null, the piece is shown without
/// any improvements.
class GiftEquipmentInstanceInfoExtension {
public:
    static Ref<UserEquipmentInstance> ToUserEquipmentInstance(const Ref<GiftEquipmentInstanceInfo>& info,
                                                              const GiftRequest& gift);
    static Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>
    GetUserEquipmentAttributeUnlocks(const Ref<GiftEquipmentInstanceInfo>& info);
};

struct EquipmentGiftRequest : GiftRequest {
    Ref<GiftEquipmentInstanceInfo> rewardInstanceInfo;

    static void Describe(Fields<EquipmentGiftRequest>& fields);
};

/// A part of the list of gifts that the player has accepted or rejected.
struct GiftHistoryPacket : Object {
    Dictionary<int64_t, Ref<GiftRequest>> confirmedGifts;
    /// The number of all gifts that the player has accepted or rejected, and not only of those in `confirmedGifts`.
    int numConfirmedGifts = 0;

    static void Describe(Fields<GiftHistoryPacket>& fields);
};

} // namespace Pellory
