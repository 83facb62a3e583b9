#pragma once

#include "localserver/core/call.h"
#include "localserver/realm/errand_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// The table's row for a rival, a job or a fund.
const Value& DefinitionOf(const ValueDictionary& site);
std::string TargetName(const ValueDictionary& site);
/// What a definition's "reward_descriptions" promise, in the middle of their ranges. Null promises nothing.
std::vector<Reward> RewardsOf(const Value& definition);
/// Gives the march's hero the "experience" of what they have done there, as far as their tier has room for it.
Lesson Learn(const Player& owner, const ValueDictionary& march, const Value& definition);
/// Refuses the call unless the player may go there for that.
void PayForVisit(const Call& call, const Player& player, const ValueDictionary& site, Intent intent);
/// For a march that has just set out.
void PrepareVisit(const Call& call, const Player& player, const ValueDictionary& march, const ValueDictionary& site);

/// Begins what the march came for. False when that is not possible any more.
bool VisitSite(const Player& owner, const ValueDictionary& march, const ValueDictionary& site);
/// For a march that finds no site any more: tells those who came for a rival or a job, and gives back what that has
/// cost.
void FindNothing(const Player& owner, const ValueDictionary& march);
/// For a march that turns back before that: gives back what it has not handed over, and frees those who came along.
void AbandonVisit(const Player& owner, const ValueDictionary& march);
/// Ends what the march is there for, or on the way to. Refuses the call when it cannot be.
void LeaveSite(const Player& owner, const ValueDictionary& march);

} // namespace LocalServer
