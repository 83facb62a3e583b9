#include "game/realm/ui/realm_toast_rules.h"

#include "foundation/localization/localized_string.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/reports/model/encounter_report.h"

namespace Pellory {
namespace {

using enum ToastType;
using OptionalToast = std::optional<RealmToast>;

const LocalizedString youText("you");
const LocalizedString anotherUserText("Another user");

template <class... Arguments>
RealmToast Toast(ToastType type, const Arguments&... arguments) {
    return {type, {Value(arguments)...}};
}

bool HasIntent(const March& march, const HashSet<Intent>& intents) {
    const std::optional<Intent> intent = march.GetIntent();
    return intent && intents.Contains(*intent);
}

/// Whether a march that is on the way now seems to have just set out from home or from a lobby. `previousRecord` is the
/// march before this change. It is null if the march is new to the store, but a hero who leaves a lobby keeps the same
/// march.
bool HasJustSetOut(const Ref<March>& previousRecord) {
    return !previousRecord || previousRecord->HasIdleIntent();
}

bool TargetsLesserWonder(const March& march) {
    const std::optional<SiteType> target = MarchExtension::GetDestinationType(march);
    return target == SiteType::WONDER_SUB || target == SiteType::WONDER_MINI;
}

Ref<Site> DestinationAmong(const RealmStore::Objects<Site>& sites, const March& march) {
    const std::optional<RealmKey> key = march.DestinationSiteKey();
    return key ? sites.Get(*key) : nullptr;
}

bool HasPlayerJoinedRally(std::optional<int64_t> activityId, bool includeReturning) {
    return activityId && std::ranges::any_of(RealmService::GetMyMarches(), [&](const Ref<March>& myMarch) {
               return (includeReturning || !myMarch->Returning()) &&
                      HasIntent(*myMarch, RealmUtility::offensiveReinforceIntents) &&
                      myMarch->TargetActivityId() == activityId;
           });
}

OptionalToast ToastIfJoinsMyRally(const March& march, const Ref<March>& previousRecord) {
    const std::optional<int64_t> rallyId = march.TargetActivityId();
    if (!rallyId || !HasIntent(march, RealmUtility::offensiveReinforceIntents) || !march.OwnedByMyClanMember() ||
        march.Returning() || !HasJustSetOut(previousRecord))
        return {};
    // While the player's rally waits for others, the player has an activity of one of these types.
    for (const ActivityType type : {ActivityType::OFFENSIVE_REINFORCE, ActivityType::OFFENSIVE_REINFORCE_WONDER}) {
        const Ref<Activity> gathering = RealmStore::Instance().userActivities.Get({type, *rallyId});
        if (gathering && gathering->IsOngoing())
            return Toast(IncomingOffensiveReinforcements, march.Size(), march.ownerUsername);
    }
    return {};
}

OptionalToast ToastIfTakesMyJob(const March& march, const Ref<March>& previousRecord) {
    const bool hasJustBegunWork = march.InActivity() && (!previousRecord || previousRecord->IsOutbound());
    if (!HasIntent(march, RealmUtility::gatheringIntents) || march.OwnedByMeOrMyClanMember() || march.Returning() ||
        !hasJustBegunWork)
        return {};
    for (const auto& [key, activity] : RealmStore::Instance().userActivities) {
        // The player's own hero hasn't begun to work there yet, so the other hero was faster. This only compares the
        // tiles, so it can also be another job in the same building.
        if (activity->IsGatheringActivity() && !activity->IsStarted() && activity->x == march.destinationX &&
            activity->y == march.destinationY)
            return Toast(RewardNodeIntercepted, march.ownerUsername, activity->x, activity->y);
    }
    return {};
}

OptionalToast ToastIfHeadsForMySite(const March& march, const Ref<March>& previousRecord) {
    // The local server sends no scouts. There would only be a toast for a scout who also has one of these intents.
    const bool hasIntentToDefend = march.IsDefensiveReinforce();
    const bool hasIntentToReinforceWonder = march.GetIntent() == Intent::STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY;
    if ((!hasIntentToDefend && !hasIntentToReinforceWonder) || march.OwnedByMe() || march.Returning() ||
        !HasJustSetOut(previousRecord))
        return {};
    const Ref<Site> site = DestinationAmong(RealmStore::Instance().userSites, march);
    if (!site)
        return {};
    const bool isCity = site->GetSiteType() == SiteType::USER_CITY;
    if (march.OwnedByMyClanMember()) {
        if (isCity && hasIntentToDefend)
            return Toast(IncomingDefensiveReinforcements, march.Size(), march.ownerUsername);
        if (site->IsWonderSite() && hasIntentToReinforceWonder)
            return Toast(IncomingOffensiveReinforcements, march.Size(), march.ownerUsername);
    } else if (march.IsScouting() && (isCity || site->GetSiteType() == SiteType::RESOURCE_NODE)) {
        return Toast(isCity ? IncomingScout : IncomingScoutOnRewardNode, march.ownerUsername);
    }
    return {};
}

OptionalToast ToastIfStartsOurRally(const March& march, const Ref<March>& previousRecord) {
    if (HasJustSetOut(previousRecord) && march.OwnedByMyClanMember() && march.IsOutbound() && march.IsRallyInitiator())
        return Toast(AllyOffensiveReinforcementInitiate, march.ownerUsername, march.TargetName());
    return {};
}

OptionalToast ToastIfCallsOffWonderRally(const March& march, const Ref<March>& previousRecord) {
    // For a rally against a player's home, `ForCompletedEncounter` returns the toast.
    const bool hasTurnedBack =
        previousRecord && previousRecord->IsOutbound() && march.Returning() && !march.HasLostFight();
    const bool leadsRallyToWonder =
        march.TargetsWonder() && march.IsRallyInitiator() && march.GetIntent() && march.TargetActivityId();
    if (!hasTurnedBack || !leadsRallyToWonder || march.OwnedByMe())
        return {};
    if (march.OwnedByMyClanMember()) {
        if (HasPlayerJoinedRally(previousRecord->TargetActivityId(), /*includeReturning=*/false))
            return Toast(AllyOffensiveReinforcementCancel, previousRecord->ownerUsername, previousRecord->TargetName());
    } else if (MarchExtension::TargetingMySite(*previousRecord)) {
        return Toast(EnemyOffensiveReinforcementCancel, previousRecord->ownerUsername, youText);
    }
    return {};
}

RealmToast ToastForThreatToCity(const March& march, const Site& city) {
    const Ref<March> myMarch = RealmService::GetUserMarchToSite(city.Key(), {Intent::DEFENSIVE_REINFORCE});
    const bool amIDefending = myMarch && myMarch->InSite();
    return Toast(amIDefending ? EnemyOffensiveReinforcementInitiateOnDefendedCity
                              : EnemyOffensiveReinforcementInitiateOnClanMember,
                 MarchExtension::GetLeaderName(march), city.ownerUsername);
}

/// Whether the march with which the owner has captured the wonder is still there.
bool IsOwnersMarchAt(const Site& wonder) {
    for (const Ref<March>& march : RealmService::GetMarchesToSite(wonder.Key(), {MarchType::USER_OFFENSIVE_DYNAMIC})) {
        if (march->HasOwner() && march->ownerUserId == wonder.ownerUserId)
            return march->InSite();
    }
    return false;
}

/// Returns the toast for an enemy's march to a wonder that a crewmate owns.
OptionalToast ToastForThreatToWonder(const March& march, const Site& wonder) {
    const bool isPve = march.GetMarchType() == MarchType::PVE_OFFENSIVE_DYNAMIC;
    // `TargetsWonder` is only true for marches of players.
    if (!isPve && !march.TargetsWonder())
        return {};
    const Ref<March> myMarch = RealmService::GetUserMarchToSite(wonder.Key(), RealmUtility::offensiveReinforceIntents);
    // In the names of the toasts, `OffensiveReinforcementInitiate` means that a rally is starting.
    const bool hasMyMarchLeftWithRally = myMarch && myMarch->IsInLeadersMarch();
    if (hasMyMarchLeftWithRally) {
        return Toast(isPve ? IncomingPveAttackOnJoinedRally : EnemyOffensiveReinforcementInitiateOnJoinedRally,
                     MarchExtension::GetLeaderName(march), wonder.name);
    }
    if (IsOwnersMarchAt(wonder)) {
        return isPve ? Toast(IncomingPveAttackOnClanMemberRallyOnCapturedWonder, MarchExtension::GetLeaderName(march),
                             wonder.name)
                     : Toast(EnemyOffensiveReinforcementInitiateOnClanMemberOnCapturedWonder, wonder.name);
    }
    return Toast(isPve ? IncomingPveAttackOnClanMemberRally : EnemyOffensiveReinforcementInitiateOnClanMemberRally,
                 MarchExtension::GetLeaderName(march), wonder.name);
}

OptionalToast ToastIfThreatensOurSite(const March& march, const Ref<March>& previousRecord) {
    // `groupInterestedIntents` only contains the intent of rallies against players.
    if (!HasIntent(march, RealmUtility::groupInterestedIntents) || march.OwnedByMeOrMyClanMember() ||
        march.Returning() || !HasJustSetOut(previousRecord))
        return {};
    const Ref<Site> site = DestinationAmong(RealmStore::Instance().clanSites, march);
    if (site && site->GetSiteType() == SiteType::USER_CITY)
        return ToastForThreatToCity(march, *site);
    return site && site->IsWonderSite() ? ToastForThreatToWonder(march, *site) : OptionalToast();
}

OptionalToast ToastIfCapturesWonder(const March& march, const Ref<March>& previousRecord) {
    const bool wasCapturing = previousRecord && previousRecord->InActivity();
    if (!wasCapturing || !march.TargetsWonder() || !march.OwnedByMeOrMyClanMember())
        return {};
    // After capturing the major wonder, a march returns home, so the wonder is its previous destination.
    const Ref<Site> previousSite = previousRecord->DestinationSite();
    const bool hasCapturedMajorWonder = march.Returning() && previousSite &&
                                        previousSite->GetSiteType() == SiteType::WONDER_MAJOR &&
                                        previousSite->OwnedByMyClanMember();
    // A march that has captured a lesser wonder stays there.
    const bool hasCapturedLesserWonder = TargetsLesserWonder(march) && march.InSite();
    if (hasCapturedMajorWonder || hasCapturedLesserWonder)
        return Toast(ClanMemberCapturedWonder, march.ownerUsername, march.TargetName());
    return {};
}

OptionalToast ToastIfLosesWonder(const March& march, const Ref<March>& previousRecord) {
    // Only looks at lesser wonders, because a march that captures the major wonder returns home.
    const bool wasHolding = previousRecord && previousRecord->InSite() && !previousRecord->HasLostFight() &&
                            TargetsLesserWonder(*previousRecord);
    if (!wasHolding || !march.TargetsWonder() || !march.HasLostFight() || !march.OwnedByMeOrMyClanMember())
        return {};
    return Toast(march.OwnedByMe() ? YouLostCapturedWonder : ClanMemberLostCapturedWonder, anotherUserText,
                 previousRecord->TargetName());
}

} // namespace

OptionalToast RealmToastRules::ForMarch(const March& march, const Ref<March>& previousRecord) {
    for (const auto rule :
         {ToastIfJoinsMyRally, ToastIfTakesMyJob, ToastIfHeadsForMySite, ToastIfStartsOurRally,
          ToastIfCallsOffWonderRally, ToastIfThreatensOurSite, ToastIfCapturesWonder, ToastIfLosesWonder}) {
        if (OptionalToast toast = rule(march, previousRecord))
            return toast;
    }
    return {};
}

OptionalToast RealmToastRules::ForIncomingAttack(const March& enemy) {
    const std::optional<SiteType> target = MarchExtension::GetDestinationType(enemy);
    const bool isRally = enemy.IsRallyInitiator();
    const std::string name = MarchExtension::GetLeaderName(enemy);
    if (target == SiteType::RESOURCE_NODE)
        return Toast(isRally ? EnemyOffensiveReinforcementInitiateOnResourceNode : IncomingAttackOnResourceNode, name);
    if (target == SiteType::USER_CITY)
        return Toast(isRally ? EnemyOffensiveReinforcementInitiateOnOwnCity : IncomingAttackOnOwnCity, name);
    if (!target || !SiteTypeExtensions::IsWonderSite(*target))
        return {};
    return isRally ? Toast(EnemyOffensiveReinforcementInitiateOnWonder, name, enemy.TargetName())
                   : Toast(IncomingAttackOnWonder, name);
}

OptionalToast RealmToastRules::ForCompletedEncounter(const EncounterReport& report) {
    const int userId = UserStore::Instance().UserId();
    // `VpWithdraw` means that the attackers have given up an attack on a player.
    const bool wasCalledOff =
        report.isRally && !report.attackerVictory && report.result == EncounterReport::Result::VpWithdraw;
    if (!wasCalledOff || report.attackerId == userId)
        return {};
    if (GroupService::IsMyGroup(report.attackerGroupId)) {
        // A rally's report has the same id as the activity of its fight.
        if (HasPlayerJoinedRally(/*activityId=*/report.instanceId, /*includeReturning=*/true))
            return Toast(AllyOffensiveReinforcementCancel, report.attackerName, report.defenderName);
    } else if (report.defenderId == userId) {
        return Toast(EnemyOffensiveReinforcementCancel, report.attackerName, youText);
    }
    return {};
}

} // namespace Pellory
