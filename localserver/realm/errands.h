#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// Marches work at jobs, which pay them, and bring gifts to funds.

void TakeJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);
/// Pays for the share of the work that is done by now.
void EndJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& work, const ValueDictionary& job);
/// Reports to the player that a march came too late for a job.
void MissJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);

/// Charges the player for the gift that the fund wants. Refuses the call when it offers something else.
void PayGift(const Call& call, const Player& player, const ValueDictionary& fund);
void BringGift(const Player& owner, const ValueDictionary& march, const ValueDictionary& fund);
void HandGiftOver(const Player& owner, const ValueDictionary& march, const ValueDictionary& visit,
                  const ValueDictionary& fund);
/// Returns to the player what they paid for the gift. The fund need not exist any more.
void TakeGiftBack(const Player& owner, const ValueDictionary& march);

} // namespace LocalServer
