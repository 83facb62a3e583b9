#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// Marches do two kinds of errands in the city: they work at jobs to earn resources, and they bring gifts to funds.

void TakeJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);
/// Ends the march's work at a job, and pays for the share of the work that is done.
void EndJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& work, const ValueDictionary& job);
/// Reports to the player that a march came too late for a job.
void ReportMissedJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job);

/// Charges the player for the gift that the fund wants. Refuses the call if the client offers a different gift.
void PayGift(const Call& call, const Player& player, const ValueDictionary& fund);
void BringGift(const Player& owner, const ValueDictionary& march, const ValueDictionary& fund);
void HandGiftOver(const Player& owner, const ValueDictionary& march, const ValueDictionary& visit,
                  const ValueDictionary& fund);
/// Gives the player back what they paid for the gift. This also works if the fund no longer exists.
void RefundGift(const Player& owner, const ValueDictionary& march);

} // namespace LocalServer
