#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class NoticeType {
    Combat = 2,
    AllySold = 4,
    AllyHired = 5,
    CrewAlert = 10,
    AllyDropped = 39,
    /// A hero has worked at a job, or has come too late for it.
    Gathering = 41,
    DefenderReturned = 45,
    /// A hero has brought a gift to a fund.
    Dumping = 51,
    RelationshipAdded = 52,
    RelationshipRemoved = 53,
    GiftReceived = 55,
};

/// The number of notices that a player keeps in each category. The report of a fight is removed when no human player
/// has a notice of it any more.
constexpr int noticesKept = 30;

/// The member of a notice's "data" that has the id of a fight's report.
constexpr const char* reportIdKey = "combat_instance_id";

/// Adds a notice to the player's inbox.
void Notify(const Player& player, NoticeType type, const DictionaryRef& data);
/// Whether the player's inbox still has a notice of the fight report with this id.
bool IsNotifiedOf(const Player& player, int64_t reportId);

} // namespace LocalServer
