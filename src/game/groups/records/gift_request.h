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

/// Something that `userId` offers to `toUserId`. One of furniture is read as an `EquipmentGiftRequest`.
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
    /// When it was accepted or rejected.
    std::optional<int64_t> confirmDate;
    std::string status;

    static void Describe(Fields<GiftRequest>& fields);
};

class GiftRequestExtension {
public:
    static Ref<Reward> ToReward(const GiftRequest& gift);
};

/// How far a given piece has been improved, so that its recipient can see it before owning it.
struct GiftEquipmentInstanceInfo : Object {
    int aProgression = 1;
    int bProgression = 1;
    int cProgression = 1;
    int64_t aXP = 0;
    int64_t bXP = 0;
    int64_t cXP = 0;
    std::string styleIdOverride;
    /// Pool item ids by attribute unlock id.
    Dictionary<int64_t, int64_t> attributeUnlocks;

    static void Describe(Fields<GiftEquipmentInstanceInfo>& fields);
};

/// Makes the records by which the equipment screens show a gift. A null `info` is a new piece.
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

/// One page of the gifts that have been accepted or rejected.
struct GiftHistoryPacket : Object {
    Dictionary<int64_t, Ref<GiftRequest>> confirmedGifts;
    /// On all pages together.
    int numConfirmedGifts = 0;

    static void Describe(Fields<GiftHistoryPacket>& fields);
};

} // namespace Pellory
