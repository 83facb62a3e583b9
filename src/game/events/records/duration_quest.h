#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Reward;

// The first name of a number is its text, and notification ids are made from that.
NAMED_ENUM(QuestType, NON_QUEST = 0, CITY_QUEST = 1, REALM_QUEST = 3, STORY_QUEST = 4, CITY_TIMER_QUEST = 6,
           CLAN_TIMER_QUEST = 7, CITY_DURATION_QUEST = 6, CLAN_DURATION_QUEST = 7, PURCHASE_QUEST = 8);

/// The texts of a timed quest; the screens call it an errand.
struct DurationQuest : Object {
    std::string title;
    std::string description;
    int rarity = 0;

    static void Describe(Fields<DurationQuest>& fields);
};

/// One errand on offer: started, then completed by the clock, then collected.
struct UserDurationQuest : Object {
    int64_t id = 0;
    std::optional<int> questId;
    QuestType questType = QuestType::NON_QUEST;
    std::optional<int> duration;
    std::optional<int> sortRank;
    std::optional<int64_t> lastUpdate;
    std::optional<int64_t> startDate;
    std::optional<int64_t> completionDate;
    std::optional<int64_t> collectionDate;
    Ref<DurationQuest> quest;
    std::vector<Ref<Reward>> rewards;

    static void Describe(Fields<UserDurationQuest>& fields);
};

/// When the offer of one pool is replaced.
struct UserDurationQuestUpdate : Object {
    QuestType questType = QuestType::NON_QUEST;
    bool unlocked = false;
    int duration = 0;
    std::optional<int64_t> nextRefresh;
    /// The rewarded videos used in this period.
    int adRefreshCount = 0;

    static void Describe(Fields<UserDurationQuestUpdate>& fields);
};

using DurationQuestList = std::optional<std::vector<Ref<UserDurationQuest>>>;

/// The two pools of errands: the player's own, and those done for the group. An answer may carry any part of it.
struct DurationQuestPacket : Object {
    std::optional<int64_t> lastUpdated;
    std::optional<int> cityQuestTotalSlots;
    std::optional<int> clanQuestTotalSlots;
    std::optional<int> cityQuestTotalAdRefreshes;
    std::optional<int> clanQuestTotalAdRefreshes;
    Ref<UserDurationQuestUpdate> cityQuestUpdate;
    Ref<UserDurationQuestUpdate> clanQuestUpdate;
    DurationQuestList cityQuests;
    DurationQuestList clanQuests;

    static void Describe(Fields<DurationQuestPacket>& fields);
};

class DurationQuestPacketExtension {
public:
    /// A new packet with `incoming` laid over `held`; `held` itself when the other is null, undated or older.
    static Ref<DurationQuestPacket> SafeUpdate(const Ref<DurationQuestPacket>& held,
                                               const Ref<DurationQuestPacket>& incoming);
};

} // namespace Pellory
