#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// What marches do at jobs, which pay them, and at funds, to which they bring a gift.

void TakeJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);
/// Pays for the share of the work that is done by now.
void EndJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& work, const ValueDictionary& job);
/// Tells a player who comes too late for a job.
void MissJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);

/// Refuses the call when it offers something else.
void PayGift(const Call& call, const Player& player, const ValueDictionary& fund);
void BringGift(const Player& owner, const ValueDictionary& march, const ValueDictionary& fund);
void HandGiftOver(const Player& owner, const ValueDictionary& march, const ValueDictionary& visit,
                  const ValueDictionary& fund);
/// The fund may have gone.
void TakeGiftBack(const Player& owner, const ValueDictionary& march);

} // namespace LocalServer
