#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// Marches do two kinds of errands in the city: they work at jobs to earn resources, and they bring gifts to funds.

void TakeJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& job);
/// Ends the march's work at a job, and pays for the share of the work that is done.
void EndJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, const DictionaryRef& job);
/// Reports to the player that a march came too late for a job.
void ReportMissedJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& job);

/// Charges the player for the gift that the fund wants. Refuses the call if the client offers a different gift.
void PayGift(const Call& call, const Player& player, const DictionaryRef& fund);
void BringGift(const Player& owner, const DictionaryRef& march, const DictionaryRef& fund);
void HandGiftOver(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity,
                  const DictionaryRef& fund);
/// Gives the player back what they paid for the gift. This also works if the fund no longer exists.
void RefundGift(const Player& owner, const DictionaryRef& march);

} // namespace LocalServer
