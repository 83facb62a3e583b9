#pragma once

#include "localserver/core/call.h"
#include "localserver/realm/errand_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// The row of a configuration table that defines a rival, a job or a fund.
const Value& DefinitionOf(const ValueDictionary& site);
std::string TargetName(const ValueDictionary& site);
/// The rewards in a definition's "reward_descriptions", each with the middle of its range as the amount. A null
/// definition has none.
std::vector<Reward> RewardsOf(const Value& definition);
/// Gives the march's hero the "experience" that the definition has, up to the limit of the hero's tier.
Lesson Learn(const Player& owner, const ValueDictionary& march, const Value& definition);
/// Refuses the call unless the player may visit the site with that intent. Charges what the visit costs.
void PayForVisit(const Call& call, const Player& player, const ValueDictionary& site, Intent intent);
/// Does what the intent of a march requires when it sets out. A rally, for example, starts to wait for others.
void PrepareVisit(const Call& call, const Player& player, const ValueDictionary& march, const ValueDictionary& site);

/// Begins what the march came for. Returns false when that is no longer possible.
bool VisitSite(const Player& owner, const ValueDictionary& march, const ValueDictionary& site);
/// Called when a march arrives and its site no longer exists. Reports this to players who came for a rival or a job,
/// and returns what a visit to a rival has cost.
void FindNothing(const Player& owner, const ValueDictionary& march);
/// Called when a march turns back without having done what it came for. Returns a gift that was not handed over, and
/// sends home the marches that have joined its rally.
void AbandonVisit(const Player& owner, const ValueDictionary& march);
/// Ends what the march does at a site, or its way there. Refuses the call when the march has to finish first.
void LeaveSite(const Player& owner, const ValueDictionary& march);

} // namespace LocalServer
