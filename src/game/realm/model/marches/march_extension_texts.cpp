#include "foundation/localization/localized_string.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/records/user_hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {
namespace {

const LocalizedString PLACEHOLDER = "Loading...";

std::string ShortOrLong(bool isShort, const LocalizedString& shortForm, const LocalizedString& longForm) {
    return isShort ? shortForm : longForm;
}

enum class CombatRole { None, Attacker, Defender };

CombatRole GetCombatRole(const March& march) {
    if (march.IsDefensiveReinforce())
        return CombatRole::Defender;
    const std::optional<RealmKey> siteKey = march.DestinationSiteKey();
    const bool competesForSite = march.TargetsWonder() || march.IsGathering();
    if (!siteKey || !competesForSite)
        return CombatRole::None;

    // A march that defends itself in one fight and attacks in another counts as the attacker. A fight that the server
    // has ended early counts until its planned end.
    CombatRole role = CombatRole::None;
    for (const Ref<Activity>& combat : RealmService::GetOngoingCombatActivities(/*excludeEndedEarly=*/false, siteKey)) {
        // The owner of a fight is the attacker. Of the attacker's marches, the one that arrived when the fight started
        // is fighting.
        const bool isAttackByMarchOwner = march.HasOwner() && combat->ownerUserId == march.ownerUserId;
        if (isAttackByMarchOwner && combat->startTime == march.arrivalTime)
            return CombatRole::Attacker;
        const bool wasThereFirst = combat->startTime >= march.arrivalTime;
        if (!isAttackByMarchOwner && wasThereFirst)
            role = CombatRole::Defender;
    }
    return role;
}

bool IsActivityUnderWay(const March& march) {
    const Ref<Activity> activity = march.StationingActivity();
    return activity && !activity->IsEnded();
}

bool IsOwnHeroStressed(const March& march) {
    const Ref<UserHero> hero = MarchExtension::GetMyHero(march);
    return hero && HeroBadgeUtility::IsAtLowHealth(*hero);
}

bool IsCollaborating(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    return pve && pve->conflictType == ConflictType::COLLABORATIVE;
}

/// Returns the text about a march that is on its way. {0} stands for the name of the march's target.
std::string WalkingPattern(const March& march, bool isShort) {
    if (march.Returning())
        return ShortOrLong(isShort, "Returning", "Returning from {0}");
    // Unless the march is a rally that waits for others, the hero is still walking to the door of the building.
    if (march.HasDepartureDelay() && !march.StartedMarching())
        return march.IsRallyInitiator() ? LocalizedString("Leaves in").ToString()
                                        : ShortOrLong(isShort, "Walking", "Heading to {0}");
    if (march.IsResourceSending())
        return ShortOrLong(isShort, "Sending", "Sending to {0}");
    return ShortOrLong(isShort, "Going out", "Heading to {0}");
}

std::string StationedPattern(const March& march, bool isShort) {
    switch (GetCombatRole(march)) {
    case CombatRole::Attacker: return MarchExtension::GetAttackActionString(isShort);
    case CombatRole::Defender: return ShortOrLong(isShort, "Defending", "Defending {0}");
    case CombatRole::None: break;
    }
    switch (march.GetMarchType()) {
    case MarchType::USER_SCOUTING: return LocalizedString("Scouting {0}");
    case MarchType::USER_CASTING: return LocalizedString("Casting");
    case MarchType::USER_RESOURCE: return ShortOrLong(isShort, "Depositing", "Depositing at {0}");
    case MarchType::USER_REUSABLE: return MarchExtension::GetUserReusableMarchActionString(march, isShort);
    case MarchType::USER_OFFENSIVE_DYNAMIC:
        // This march captures a wonder. If it is a lesser one, the march then stays there to hold it.
        if (IsActivityUnderWay(march))
            return ShortOrLong(isShort, "Capturing", "Capturing {0}");
        // After a lost fight, the march is about to return. Until then, the text is "Loading...".
        return march.HasLostFight() ? std::string(PLACEHOLDER) : ShortOrLong(isShort, "Occupying", "Occupying {0}");
    default: return ShortOrLong(isShort, "Stationing", "Stationing at {0}");
    }
}

} // namespace

std::string MarchExtension::GetLeaderName(const March& march) {
    if (!march.ownerUsername.empty())
        return march.ownerUsername;
    return march.name.empty() ? LocalizedString("Another user").ToString() : march.name;
}

std::string MarchExtension::GetMarchDescription(const March& march, bool isShort) {
    if (!march.IsStationing())
        return Format(WalkingPattern(march, isShort), march.TargetName());
    const std::string rewardName = march.IsReusable() ? GetSecondaryName(march) : "";
    return Format(StationedPattern(march, isShort), march.TargetName(), rewardName);
}

std::string MarchExtension::GetUserReusableMarchActionString(const March& march, bool isShort) {
    using enum Intent;
    if (march.JoinsRally())
        return GetOffensiveReinforceActionString(isShort);
    const std::optional<Intent> intent = march.GetIntent();
    if (!intent)
        return GetUnknownActionString(isShort);
    switch (*intent) {
    case SOLO_PVE:
    case RALLY_PVE: return IsCollaborating(march) ? GetCollabActionstring(isShort) : GetAttackActionString(isShort);
    case SOLO_PVP:
    case RALLY_PVP:
    case IDLE_ATTACK: return GetAttackActionString(isShort);
    case GATHERING:
    // After winning the fight for the job, the hero can work there. `StationedPattern` has another text for the fight
    // itself.
    case GATHERING_ATTACK: return GetGatheringActionString(march);
    case DUMPING: return GetDumpingActionString(march);
    case IDLE:
        if (IsOwnHeroStressed(march))
            return ShortOrLong(isShort, "Feeling stressed", "Feeling stressed at {0}");
        return GetLobbyingActionString(isShort);
    default: return GetUnknownActionString(isShort);
    }
}

std::string MarchExtension::GetAttackActionString(bool isShort) {
    return ShortOrLong(isShort, "In drama", "Causing drama at {0}");
}

std::string MarchExtension::GetCollabActionstring(bool isShort) {
    return isShort ? LocalizedString("In collab").ToString() : "Collaborating at {0}";
}

std::string MarchExtension::GetLobbyingActionString(bool isShort) {
    return ShortOrLong(isShort, "Waiting", "Waiting at {0}");
}

std::string MarchExtension::GetOffensiveReinforceActionString(bool isShort) {
    return ShortOrLong(isShort, "Rallying", "Rallying at {0}");
}

std::string MarchExtension::GetUnknownActionString(bool isShort) {
    return isShort ? LocalizedString("Doing something").ToString() : "Doing something at {0}";
}

std::string MarchExtension::GetGatheringActionString(const March& march) {
    return IsActivityUnderWay(march) && !march.HasLostFight() ? LocalizedString("Collecting {1} at {0}") : PLACEHOLDER;
}

std::string MarchExtension::GetDumpingActionString(const March& march) {
    return march.StationingActivity() && !march.HasLostFight() ? LocalizedString("Dumping {1} at {0}") : PLACEHOLDER;
}

std::string MarchExtension::ToDebugString(const March& march) {
    std::string text =
        Format("{0} - owner: {1} action: {2} departureTime: {3} arrivalTime: {4} serverTime: {5}", march.Key(),
               march.ownerUsername, GetMarchLongDescription(march), march.DepartureDateTime(), march.ArrivalDateTime(),
               TimeSyncStore::Instance().CurrentServerTime());
    for (const Ref<RealmComponent>& component : march.components)
        text += "\n" + component->ToDebugString();
    return text;
}

} // namespace Pellory
