/*
 * Ties names to members for errands and their refresh state, and merges a partial packet from the
 * server into the one already held. The merge relies on the packet's members being optional or
 * references, so that absence can be seen.
 */
#include "game/events/records/duration_quest.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

void DurationQuest::Describe(Fields<DurationQuest>& fields) {
    fields.Add("title", &DurationQuest::title)
        .Add("description", &DurationQuest::description)
        .Add("rarity", &DurationQuest::rarity);
}

// `quest_type` can't tell `CITY_TIMER_QUEST` from `CITY_DURATION_QUEST`, as both are 6; the two
// crew names share 7.
void UserDurationQuest::Describe(Fields<UserDurationQuest>& fields) {
    fields.Add("id", &UserDurationQuest::id)
        .Add("quest_id", &UserDurationQuest::questId)
        .Add("quest_type", &UserDurationQuest::questType)
        .Add("duration", &UserDurationQuest::duration)
        .Add("sort_rank", &UserDurationQuest::sortRank)
        .Add("last_update", &UserDurationQuest::lastUpdate)
        .Add("start_date", &UserDurationQuest::startDate)
        .Add("completion_date", &UserDurationQuest::completionDate)
        .Add("collection_date", &UserDurationQuest::collectionDate)
        .Add("quest", &UserDurationQuest::quest)
        .Add("rewards", &UserDurationQuest::rewards);
}

void UserDurationQuestUpdate::Describe(Fields<UserDurationQuestUpdate>& fields) {
    fields.Add("quest_type", &UserDurationQuestUpdate::questType)
        .Add("unlocked", &UserDurationQuestUpdate::unlocked)
        .Add("duration", &UserDurationQuestUpdate::duration)
        .Add("next_refresh", &UserDurationQuestUpdate::nextRefresh)
        .Add("ad_refresh_count", &UserDurationQuestUpdate::adRefreshCount);
}

void DurationQuestPacket::Describe(Fields<DurationQuestPacket>& fields) {
    fields.Add("last_updated", &DurationQuestPacket::lastUpdated)
        .Add("city_quest_total_slots", &DurationQuestPacket::cityQuestTotalSlots)
        .Add("clan_quest_total_slots", &DurationQuestPacket::clanQuestTotalSlots)
        .Add("city_quest_total_ad_refreshes", &DurationQuestPacket::cityQuestTotalAdRefreshes)
        .Add("clan_quest_total_ad_refreshes", &DurationQuestPacket::clanQuestTotalAdRefreshes)
        .Add("city_quest_update", &DurationQuestPacket::cityQuestUpdate)
        .Add("clan_quest_update", &DurationQuestPacket::clanQuestUpdate)
        .Add("city_quests", &DurationQuestPacket::cityQuests)
        .Add("clan_quests", &DurationQuestPacket::clanQuests);
}

// The result may be `stored` itself or a new packet, and neither argument is modified, so the
// caller must keep the returned reference. `stored` must not be null.
Ref<DurationQuestPacket> DurationQuestPacketExtension::SafeUpdate(const Ref<DurationQuestPacket>& stored,
                                                                  const Ref<DurationQuestPacket>& incoming) {
    // The null check has to come first, as the later ones dereference `incoming`. With stored date
    // 100, an incoming 90 is dropped, but another 100 is merged. An empty stored date compares as
    // less than any date, so it never blocks an update.
    if (!incoming || !incoming->lastUpdated || stored->lastUpdated > incoming->lastUpdated)
        return stored;
    const Ref<DurationQuestPacket> merged = New<DurationQuestPacket>(*incoming);
    // Tests for presence, not for value: an incoming slot count of 0 or an empty list of errands
    // is present and stays. `lastUpdated` needs no such call, since it is known to be set here.
    const auto keepIfAbsent = [&](auto field) {
        if (!((*merged).*field))
            (*merged).*field = (*stored).*field;
    };
    // A member added to the packet needs a line here too, or its stored value is lost whenever an
    // answer omits it.
    keepIfAbsent(&DurationQuestPacket::cityQuestTotalSlots);
    keepIfAbsent(&DurationQuestPacket::clanQuestTotalSlots);
    keepIfAbsent(&DurationQuestPacket::cityQuestTotalAdRefreshes);
    keepIfAbsent(&DurationQuestPacket::clanQuestTotalAdRefreshes);
    keepIfAbsent(&DurationQuestPacket::cityQuestUpdate);
    keepIfAbsent(&DurationQuestPacket::clanQuestUpdate);
    // Lists are taken whole: an incoming list replaces the stored one, and errands aren't matched
    // by id.
    keepIfAbsent(&DurationQuestPacket::cityQuests);
    keepIfAbsent(&DurationQuestPacket::clanQuests);
    return merged;
}

} // namespace Pellory
