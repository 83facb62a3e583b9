#pragma once

#include "localserver/core/call.h"
#include "localserver/realm/errand_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Returns the table row that defines the rival, job or fund at this site.
const Value& DefinitionOf(const DictionaryRef& site);
std::string TargetName(const DictionaryRef& site);
/// Returns the rewards in a definition's "reward_descriptions". Each amount is the middle of its range. Returns no
/// rewards if the definition is null.
std::vector<Reward> RewardsOf(const Value& definition);
/// Gives the march's hero the "experience" that `definition`, the table row of the visited site, promises. The hero
/// gets no more than their tier allows, and neighbours get none. Returns the hero's experience before and after.
ExperienceGain GainExperience(const Player& owner, const DictionaryRef& march, const Value& definition);
/// Refuses the call unless the player may visit the site with that intent. Rallies have further conditions; see
/// `rallies.h`. Charges what the visit costs. If `IsAttack(intent)` is true, or if the intent is to defend a home, also
/// ends the player's own shield.
void CheckAndPayVisit(const Call& call, const Player& player, const DictionaryRef& site, Intent intent);
/// Prepares the fight for which a march sets out: starts or joins a rally, joins the defenders of a home, or notes
/// which march is attacked. Does nothing for any other intent.
void RegisterForFight(const Call& call, const Player& player, const DictionaryRef& march, const DictionaryRef& site);

/// Begins what the march came for, such as a fight. Returns false if this is no longer possible.
bool TryToVisit(const Player& owner, const DictionaryRef& march, const DictionaryRef& site);
/// Handles the arrival of a march whose site no longer exists. Reports this to a player who came for a rival or to
/// work at a job, and gives back what the visit to a rival has cost.
void ReportMissingSiteAndRefundEnergy(const Player& owner, const DictionaryRef& march);
/// Must be called when a march that brings a gift to a fund or leads a rally turns back before its visit has begun. The
/// player gets back what they paid for the gift, or the marches that have joined the rally are sent home.
void RefundGiftOrEndRally(const Player& owner, const DictionaryRef& march);
/// Ends what the march is doing, such as a job, so that the caller can send it home or to another site. Refuses the
/// call if the march can't leave yet.
void BreakOffVisit(const Player& owner, const DictionaryRef& march);

} // namespace LocalServer
