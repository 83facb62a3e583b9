#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// The categories of notices. Each category has its own sequence of notice ids.
NAMED_ENUM(NoticeCategory, DEFAULT, COMBAT, ALLY);

NAMED_ENUM(NoticeType,
           IMPORTANT_NEWS = 0,
           MESSAGE = 1,
           COMBAT = 2,
           SCOUT = 3,
           ALLY_SOLD = 4,
           ALLY_HIRE = 5,
           ALLY_REFUND = 6,
           CLAN_ANNOUNCEMENT = 8,
           GROUP_MESSAGE = 9,
           GROUP_ALERT = 10,
           TROOPS_RECEIVED = 11,
           SPEEDUP_RECEIVED = 12,
           RESOURCES_RECEIVED = 13,
           DEFENDED_CITY_UNDER_ATTACK = 14,
           ALLY_DROP = 39,
           GATHERING = 41,
           SCOUTED = 42,
           OFFENSIVE_REINFORCEMENT = 43,
           DEFENSIVE_REINFORCEMENT = 44,
           DEFENSIVE_REINFORCEMENT_RETURNED = 45,
           RESOURCES_RETURNED = 46,
           CLAN_CHEST_RECEIVED = 47,
           CASTING_RESULT = 48,
           CAPTURING = 49,
           WONDER_LOCKOUT = 50,
           DUMPING = 51,
           RELATIONSHIP_ADDED = 52,
           RELATIONSHIP_REMOVED = 53,
           GIFT_REQUEST_RECEIVED = 55,
           IAP_COMPLETE = 999);

/// A report in the player's inbox. The keys in `data` depend on the type. If a key is missing, its getter returns an
/// empty text or, for numbers, `NULL_VALUE`.
struct Notice : Object {
    static constexpr int NULL_VALUE = -1;
    /// `NoticeExtension::GetInstanceId` returns this for the notice types that it doesn't support.
    static constexpr int INIT_VALUE = -2;

    int id = 0;
    NoticeType type = NoticeType::IMPORTANT_NEWS;
    NoticeCategory category = NoticeCategory::DEFAULT;
    DictionaryRef data;
    int64_t timestamp = 0;

    int64_t DeletionHandle() const { return Int64("deletion_handle"); }
    int FromUserId() const { return Int32("user_id"); }
    int64_t CombatInstanceId() const { return Int64("combat_instance_id"); }
    int64_t ScoutInstanceId() const { return Int64("scout_instance_id"); }
    int64_t GatheringInstanceId() const { return Int64("gathering_instance_id"); }
    int64_t DumpingInstanceId() const { return Int64("dumping_instance_id"); }
    int64_t CapturingInstanceId() const { return Int64("capturing_instance_id"); }
    int AllyId() const { return Int32("ally_id"); }
    int AllyUserId() const { return Int32("ally_user_id"); }
    int AllyAvatarType() const { return Int32("ally_avatar_type"); }
    int AllyAvatarId() const { return Int32("ally_avatar_id"); }
    int OwnerUserId() const { return Int32("owner_user_id"); }
    int OwnerAvatarType() const { return Int32("owner_avatar_type"); }
    int OwnerAvatarId() const { return Int32("owner_avatar_id"); }
    int64_t GetCost() const { return Int64("cost"); }
    int64_t PreviousCost() const { return Int64("previous_cost"); }
    int64_t Refund() const { return Int64("refund"); }
    int64_t Profit() const { return Int64("profit"); }
    int GetRewardType() const { return Int32("reward_type"); }
    int RewardId() const { return Int32("reward_id"); }
    int AvatarId() const { return Int32("avatar_id"); }
    int64_t GiftId() const { return Int64("gift_id"); }

    std::string FromUsername() const { return Text("username"); }
    std::string Message() const { return Text("message"); }
    std::string AllyUsername() const { return Text("ally_username"); }
    std::string OwnerUsername() const { return Text("owner_username"); }
    /// Returns the name of the notice's target, or "building" if the notice doesn't contain one.
    std::string TargetName() const;

    bool IsCastingSuccess() const;
    std::string CastingMessage() const { return type == NoticeType::CASTING_RESULT ? Message() : std::string(); }

    static void Describe(Fields<Notice>& fields);

private:
    int Int32(const char* key) const;
    int64_t Int64(const char* key) const;
    std::string Text(const char* key) const { return data.Get(key).ToString(); }
};

class NoticeExtension {
public:
    static bool IsUnread(const Notice& notice);
    /// Returns the id of what the notice reports on: a fight, a gathering at a job, or a dumping, which brings gifts to
    /// a fund. For notices of other types, returns `INIT_VALUE`.
    static int64_t GetInstanceId(const Notice& notice);
};

enum class TransientNoticeType { CLAN_TIMER_HELP_RECEIVED = 34 };

/// A message that is only shown as a toast, and not kept as a notice.
struct TransientNotice : Object {
    TransientNoticeType type{};
    std::string title;
    std::string titlePlural;
    std::string message;
    std::string messagePlural;

    static void Describe(Fields<TransientNotice>& fields);
};

} // namespace Pellory
