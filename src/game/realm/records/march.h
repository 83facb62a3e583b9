#pragma once

#include "game/realm/records/activity_type.h"
#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_object.h"
#include "game/realm/records/site_type.h"
#include "runtime/date_time.h"
#include "runtime/numeric.h"

namespace Pellory {

struct Activity;
struct HeroTier;
struct Site;

enum class MarchState { SPEEDUP = 1, WIN, LOSS };

/// What a march is stationed in.
enum class WorldModelType { SITE = 1, MARCH, ACTIVITY };

/// A hero's troop. It is sent at its departure time, walks in a straight line from its source time
/// to its destination time, and has arrived at its arrival time.
struct March : RealmObject {
    int sourceX = 0;
    int sourceY = 0;
    int sourceZ = 0;
    int destinationX = 0;
    int destinationY = 0;
    int destinationZ = 0;
    int64_t departureTime = 0;
    int64_t sourceTime = 0;
    int64_t destinationTime = 0;
    int64_t arrivalTime = 0;
    /// In tiles per second.
    float speed = 0;
    std::optional<int> sourceSiteObjectType;
    std::optional<int64_t> sourceSiteObjectId;
    std::optional<int> destinationSiteObjectType;
    std::optional<int64_t> destinationSiteObjectId;
    std::optional<WorldModelType> stationingModelType;
    std::optional<int> stationingObjectType;
    std::optional<int64_t> stationingObjectId;

    MarchType GetMarchType() const { return static_cast<MarchType>(objectType); }

    std::string TargetName() const { return TextSlot(0); }
    std::optional<int> TargetGroupId() const { return NumberSlot<int>(1); }
    std::string TargetGroupTag() const { return HasTargetGroup() ? TextSlot(2) : std::string(); }
    std::optional<int64_t> TargetActivityId() const { return NumberSlot<int64_t>(3); }
    std::optional<int> TargetActivityInitiatorId() const { return NumberSlot<int>(4); }
    std::optional<ActivityType> TargetActivityType() const { return NumberSlot<ActivityType>(5); }
    std::optional<SiteType> TargetType() const { return NumberSlot<SiteType>(6); }
    std::optional<int64_t> TargetUserId() const { return NumberSlot<int>(7); }
    std::optional<Intent> GetIntent() const { return NumberSlot<Intent>(8); }
    std::optional<int64_t> TargetMarchId() const { return NumberSlot<int64_t>(9); }
    /// Empty for a target that is neither a city nor of a group.
    std::string DisplayTargetName() const;

    bool IsUserMarch() const;
    bool IsScouting() const { return GetMarchType() == MarchType::USER_SCOUTING; }
    bool IsResourceSending() const { return GetMarchType() == MarchType::USER_RESOURCE; }
    bool IsReusable() const { return GetMarchType() == MarchType::USER_REUSABLE; }

    bool IsStationing() const { return stationingModelType.has_value(); }
    bool InSite() const { return stationingModelType == WorldModelType::SITE; }
    bool InMarch() const { return stationingModelType == WorldModelType::MARCH; }
    bool InActivity() const { return stationingModelType == WorldModelType::ACTIVITY; }

    bool IsLobbying() const { return GetIntent() == Intent::IDLE; }
    bool IsGathering() const;
    bool IsDumping() const { return GetIntent() == Intent::DUMPING; }
    bool IsAttackingStaticTarget() const;
    bool IsDefensiveReinforce() const { return GetIntent() == Intent::DEFENSIVE_REINFORCE; }
    bool IsOffensiveReinforce() const;
    bool IsReinforce() const { return IsOffensiveReinforce() || IsDefensiveReinforce(); }
    bool IsOffensive() const;
    bool IsOriginalTargetPve() const;
    bool IsOffensivePve() const { return IsOffensive() && IsOriginalTargetPve(); }
    bool IsOffensivePvp() const { return IsOffensive() && !IsOriginalTargetPve(); }

    /// Whether it is bound for its owner's city.
    bool Returning() const;
    bool IsArriving() const { return !IsStationing() && !Returning(); }
    /// The tile where it acts, or, on its way home, where it did.
    int ActionX() const { return Returning() ? sourceX : destinationX; }
    int ActionY() const { return Returning() ? sourceY : destinationY; }

    bool Delayed() const { return sourceTime != departureTime; }
    int DepartureDelay() const { return SaturatingCast<int>(WrappingSubtract(sourceTime, departureTime)); }
    int ArrivalDelay() const { return SaturatingCast<int>(WrappingSubtract(arrivalTime, destinationTime)); }
    DateTime DepartureDateTime() const { return DateTime::FromUnixSeconds(departureTime); }
    DateTime SourceDateTime() const { return DateTime::FromUnixSeconds(sourceTime); }
    DateTime DestinationDateTime() const { return DateTime::FromUnixSeconds(destinationTime); }
    DateTime ArrivalDateTime() const { return DateTime::FromUnixSeconds(arrivalTime); }

    Vector3 SourcePosition() const;
    Vector3 DestinationPosition() const;
    /// Of length 1, or zero for a march that stays on its tile.
    Vector3 Direction() const;

    /// Whether its owner started the activity that it goes to, if any.
    bool IsInitiator() const;
    std::optional<ActivityType> RallyActivityType() const;
    bool IsRallyInitiator() const;
    /// Whether it leads a rally that has room for more.
    bool IsReinforceable() const;

    std::optional<RealmKey> SourceSiteKey() const;
    std::optional<RealmKey> DestinationSiteKey() const;
    std::optional<RealmKey> StationingObjectKey() const;
    std::optional<AvatarInfo> InitiatorAvatarInfo() const;
    std::optional<AvatarInfo> TargetAvatarInfo() const;

    bool OwnedByMe() const override { return RealmObject::OwnedByMe() && IsUserMarch(); }
    bool OwnedByMyClanMember() const override { return IsUserMarch() && RealmObject::OwnedByMyClanMember(); }

    bool IsSpeededUp() const { return ActiveState() == static_cast<int>(MarchState::SPEEDUP); }
    bool IsLost() const { return ActiveState() == static_cast<int>(MarchState::LOSS); }
    bool ConsideredReturning() const { return Returning() || IsLost(); }
    bool StartedMarching() const;
    bool AtDestinationXY() const;
    bool Speedable() const { return OwnedByMe() && !IsSpeededUp() && !AtDestinationXY(); }
    /// In points.
    int SpeedupCost() const;

    /// These are null when the store does not hold the object.
    Ref<Site> SourceSite() const;
    Ref<Site> DestinationSite() const;
    Ref<Activity> RallyActivity() const;
    Ref<Activity> StationingActivity() const;

    /// For one that joins a rally these are its leader's, once the leader is known; for any other, its own.
    std::optional<RealmKey> FinalDestinationSiteKey() const;
    std::optional<RealmKey> InitiatorSourceSiteKey() const;
    Ref<Site> FinalDestinationSite() const;
    Ref<Site> InitiatorSourceSite() const;

    /// Another player's hero is shown at its first tier. Null without a hero.
    Ref<HeroTier> PrimaryHeroTier() const;
    std::string PrimaryHeroTierAvatarAsset() const;
    std::string PrimaryHeroTierDisplayedAsset() const;

    static void Describe(Fields<March>& fields);

private:
    bool HasTargetGroup() const { return !Slot(1).value_or("").empty(); }
    bool IsBoundForCity() const { return destinationSiteObjectType == static_cast<int>(SiteType::USER_CITY); }
    /// This march itself, unless it joins a rally.
    const March* FindLeader() const;

    // Kept once found, so that they outlast what they were found from.
    mutable std::optional<RealmKey> finalDestinationSiteKey;
    mutable std::optional<RealmKey> initiatorSourceSiteKey;
    mutable Ref<HeroTier> primaryHeroTier;
};

} // namespace Pellory
