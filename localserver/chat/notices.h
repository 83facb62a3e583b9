#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class NoticeType {
    Combat = 2,
    AllySold = 4,
    AllyHired = 5,
    CrewAlert = 10,
    AllyDropped = 39,
    Gathering = 41,
    DefenderReturned = 45,
    Dumping = 51,
    RelationshipAdded = 52,
    RelationshipRemoved = 53,
    GiftReceived = 55,
};

/// Of each category. No report is kept for longer than the notice of it.
constexpr int noticesKept = 30;

/// What names the report of a fight in a notice's data.
constexpr const char* reportIdKey = "combat_instance_id";

/// Puts a report into the player's inbox.
void Notify(const Player& player, NoticeType type, const ValueDictionary& data);
/// Whether the inbox still names the report of that fight.
bool IsNotifiedOf(const Player& player, int64_t reportId);

} // namespace LocalServer
