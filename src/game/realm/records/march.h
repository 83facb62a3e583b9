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

/// The kind of object in which a march is stationed. A stationed march has arrived, and waits or is busy there.
enum class WorldModelType { SITE = 1, MARCH, ACTIVITY };

/// A hero who is on the way in the city, or busy at a site. The march is sent at `departureTime`. It walks in a
/// straight line from `sourceTime` until `destinationTime`, when it reaches the tile of its destination. If the
/// destination is in a building, the march reaches its floor at `arrivalTime`.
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

    std::string TargetName() const { return DescriptionText(0); }
    std::optional<int> TargetGroupId() const { return DescriptionNumber<int>(1); }
    /// Unless the target is a home, returns the id of the target's definition, such as that of a rival or a job. The
    /// server sends it in place of a crew's id.
    std::optional<int> TargetDefinitionId() const { return TargetGroupId(); }
    std::string TargetGroupTag() const { return HasTargetGroup() ? DescriptionText(2) : std::string(); }
    std::optional<int64_t> TargetActivityId() const { return DescriptionNumber<int64_t>(3); }
    std::optional<int> TargetActivityInitiatorId() const { return DescriptionNumber<int>(4); }
    std::optional<ActivityType> TargetActivityType() const { return DescriptionNumber<ActivityType>(5); }
    std::optional<SiteType> TargetType() const { return DescriptionNumber<SiteType>(6); }
    std::optional<int64_t> TargetUserId() const { return DescriptionNumber<int>(7); }
    std::optional<Intent> GetIntent() const { return DescriptionNumber<Intent>(8); }
    std::optional<int64_t> TargetMarchId() const { return DescriptionNumber<int64_t>(9); }
    /// Returns the target's name with the tag of its crew. Only call this if the target is a home.
    std::string DisplayTargetName() const;

    bool IsUserMarch() const;
    bool IsScouting() const { return GetMarchType() == MarchType::USER_SCOUTING; }
    bool IsResourceSending() const { return GetMarchType() == MarchType::USER_RESOURCE; }
    bool IsReusable() const { return GetMarchType() == MarchType::USER_REUSABLE; }
    /// Whether the march has been sent to capture a wonder. If it succeeds, it stays there, except at the major wonder.
    bool TargetsWonder() const { return GetMarchType() == MarchType::USER_OFFENSIVE_DYNAMIC; }

    bool IsStationing() const { return stationingModelType.has_value(); }
    bool InSite() const { return stationingModelType == WorldModelType::SITE; }
    /// Whether the march has left with a rally. It then goes where the leader's march goes.
    bool IsInLeadersMarch() const { return stationingModelType == WorldModelType::MARCH; }
    bool InActivity() const { return stationingModelType == WorldModelType::ACTIVITY; }

    bool HasIdleIntent() const { return GetIntent() == Intent::IDLE; }
    bool IsGathering() const;
    bool IsDumping() const { return GetIntent() == Intent::DUMPING; }
    bool IsAttackingSite() const;
    bool IsDefensiveReinforce() const { return GetIntent() == Intent::DEFENSIVE_REINFORCE; }
    bool JoinsRally() const;
    bool IsReinforce() const { return JoinsRally() || IsDefensiveReinforce(); }
    bool IsOffensive() const;
    bool IsOriginalTargetPve() const;
    bool IsOffensivePve() const { return IsOffensive() && IsOriginalTargetPve(); }
    bool IsOffensivePvp() const { return IsOffensive() && !IsOriginalTargetPve(); }

    /// Whether the destination of the march is its owner's home.
    bool Returning() const;
    bool IsOutbound() const { return !IsStationing() && !Returning(); }
    /// This and the next function return the coordinates of the tile to which the march goes or where it is busy. On
    /// the way home, this is the tile from which the march comes.
    int ActionX() const { return Returning() ? sourceX : destinationX; }
    int ActionY() const { return Returning() ? sourceY : destinationY; }

    /// Whether the march begins to walk some time after it was sent. For example, a rally waits for others, and a hero
    /// first has to leave the building.
    bool HasDepartureDelay() const { return sourceTime != departureTime; }
    int DepartureDelay() const { return SaturatingCast<int>(WrappingSubtract(sourceTime, departureTime)); }
    int ArrivalDelay() const { return SaturatingCast<int>(WrappingSubtract(arrivalTime, destinationTime)); }
    DateTime DepartureDateTime() const { return DateTime::FromUnixSeconds(departureTime); }
    DateTime SourceDateTime() const { return DateTime::FromUnixSeconds(sourceTime); }
    DateTime DestinationDateTime() const { return DateTime::FromUnixSeconds(destinationTime); }
    DateTime ArrivalDateTime() const { return DateTime::FromUnixSeconds(arrivalTime); }

    Vector3 SourcePosition() const;
    Vector3 DestinationPosition() const;
    /// Returns the direction in which the march walks, as a vector of length 1. Zero if the source and the destination
    /// are the same tile.
    Vector3 Direction() const;

    /// Whether the march's owner started the activity to which the march goes. Also true if it goes to no activity.
    bool IsInitiator() const;
    std::optional<ActivityType> AttackActivityType() const;
    bool IsRallyInitiator() const;
    /// Whether the march leads a rally that has room for more heroes.
    bool IsReinforceable() const;

    std::optional<RealmKey> SourceSiteKey() const;
    std::optional<RealmKey> DestinationSiteKey() const;
    std::optional<RealmKey> StationingObjectKey() const;
    std::optional<AvatarInfo> InitiatorAvatarInfo() const;
    std::optional<AvatarInfo> TargetAvatarInfo() const;

    bool OwnedByMe() const override { return RealmObject::OwnedByMe() && IsUserMarch(); }
    bool OwnedByMyClanMember() const override { return IsUserMarch() && RealmObject::OwnedByMyClanMember(); }

    bool IsSpeededUp() const { return ActiveState() == static_cast<int>(MarchState::SPEEDUP); }
    bool HasLostFight() const { return ActiveState() == static_cast<int>(MarchState::LOSS); }
    bool IsReturningOrLost() const { return Returning() || HasLostFight(); }
    bool StartedMarching() const;
    bool AtDestinationXY() const;
    bool Speedable() const { return OwnedByMe() && !IsSpeededUp() && !AtDestinationXY(); }
    /// The price for speeding up the march, in points.
    int SpeedupCost() const;

    /// This and the next three functions return null if the store lacks the object.
    Ref<Site> SourceSite() const;
    Ref<Site> DestinationSite() const;
    Ref<Activity> RallyActivity() const;
    Ref<Activity> StationingActivity() const;

    /// This and the next three functions return the site to which this march goes, or the site from which it comes. If
    /// the march joins a rally, they return the sites of the rally's leader instead. They return null if the leader
    /// isn't a crewmate, or if the site isn't known.
    std::optional<RealmKey> FinalDestinationSiteKey() const;
    std::optional<RealmKey> InitiatorSourceSiteKey() const;
    Ref<Site> FinalDestinationSite() const;
    Ref<Site> InitiatorSourceSite() const;

    /// Returns the tier of the march's hero, or null if the march has no hero. A march doesn't contain the tier, so for
    /// heroes of other players this returns the first tier.
    Ref<HeroTier> PrimaryHeroTier() const;
    std::string PrimaryHeroTierAvatarAsset() const;
    std::string PrimaryHeroTierDisplayedAsset() const;

    static void Describe(Fields<March>& fields);

private:
    bool HasTargetGroup() const { return !DescriptionPart(1).value_or("").empty(); }
    bool IsBoundForCity() const { return destinationSiteObjectType == static_cast<int>(SiteType::USER_CITY); }
    /// If this march joins a rally, returns the march of the rally's leader, and otherwise this march. Null if the
    /// leader isn't a crewmate, or if the store doesn't have the leader's march.
    const March* FindLeader() const;

    // Once known, this and the next two members of a record stay as they are, even if the store removes the leader's
    // march.
    mutable std::optional<RealmKey> finalDestinationSiteKey;
    mutable std::optional<RealmKey> initiatorSourceSiteKey;
    mutable Ref<HeroTier> primaryHeroTier;
};

} // namespace Pellory
