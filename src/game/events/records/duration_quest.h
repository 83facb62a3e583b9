#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Reward;

// Don't change the order of the names. Some values have two names, and the ids of notifications are computed from the
// first one.
NAMED_ENUM(QuestType, NON_QUEST = 0, CITY_QUEST = 1, REALM_QUEST = 3, STORY_QUEST = 4, CITY_TIMER_QUEST = 6,
           CLAN_TIMER_QUEST = 7, CITY_DURATION_QUEST = 6, CLAN_DURATION_QUEST = 7, PURCHASE_QUEST = 8);

/// The texts and the rarity of an errand, which the server calls a duration quest.
struct DurationQuest : Object {
    std::string title;
    std::string description;
    int rarity = 0;

    static void Describe(Fields<DurationQuest>& fields);
};

/// An errand that the server offers to the player. Once started, it is completed when its duration has passed. Then the
/// player can collect the rewards.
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

/// Says when the server will next offer new errands, either to the player or to the crew.
struct UserDurationQuestUpdate : Object {
    QuestType questType = QuestType::NON_QUEST;
    bool unlocked = false;
    int duration = 0;
    std::optional<int64_t> nextRefresh;
    /// How many times the player has watched a video to get new errands. The server sets the number to 0 when it
    /// replaces the errands by itself.
    int adRefreshCount = 0;

    static void Describe(Fields<UserDurationQuestUpdate>& fields);
};

using DurationQuestList = std::optional<std::vector<Ref<UserDurationQuest>>>;

/// The player's own errands, in the members that begin with "city", and the crew's errands, in those that begin with
/// "clan". An answer may contain only some of the members.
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
    /// Returns a copy of `incoming`, in which absent members are taken from `stored`. Returns `stored` itself if
    /// `incoming` is null, has no date or is older.
    static Ref<DurationQuestPacket> SafeUpdate(const Ref<DurationQuestPacket>& stored,
                                               const Ref<DurationQuestPacket>& incoming);
};

} // namespace Pellory
