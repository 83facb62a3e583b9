#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {

struct March;
struct MarchOrder;
struct Site;

/// Where a hero is to go, and what for: to a site, or to somebody's march.
struct MarchTarget : Object {
    bool IsThere() const { return site || march; }
    RealmCoordinate GetTargetCoordinate() const;
    /// The same, with the floor.
    Vector3 Position() const;
    /// The march is a rally to join before it leaves.
    bool IsJoiningOffensiveRally() const;
    Ref<WorldPveHero> FirstPveHero() const;
    MarchOrder Order() const;

    /// A job that somebody has taken is fought for until they leave.
    void AdaptIntent();
    /// What the dialog shows of it.
    void Populate(const ValueDictionary& data) const;

    Ref<Site> site;
    ConflictType conflictType = ConflictType::ADVERSARIAL;
    Intent intent{};
    /// One to join, as a rally, or to attack where it waits.
    Ref<March> march;
    /// Unknown until the map has said.
    std::optional<int> interiorId;

private:
    void PopulateTargetMarch(const ValueDictionary& data) const;
    void PopulateTargetSite(const ValueDictionary& data) const;
    void PopulateResourceNode(const ValueDictionary& data) const;
    void PopulatePve(const ValueDictionary& data) const;
    void PopulateUserCity(const ValueDictionary& data) const;
    void PopulateRewardDump(const ValueDictionary& data) const;
    void PopulateAvatar(const ValueDictionary& data) const;
};

} // namespace Pellory
