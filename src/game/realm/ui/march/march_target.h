#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {

struct March;
struct MarchOrder;
struct Site;

/// The target of a hero who is sent out: a site or another march, and what the hero will do there.
struct MarchTarget : Object {
    bool Exists() const { return site || targetMarch; }
    RealmCoordinate GetTargetCoordinate() const;
    /// Returns the target's tile as x and y, and the site's floor as z. Without a site, z is 0.
    Vector3 Position() const;
    /// Whether the hero will join the rally that `targetMarch` leads.
    bool IsJoiningOffensiveRally() const;
    Ref<WorldPveHero> FirstPveHero() const;
    MarchOrder BuildOrder() const;

    /// If the target is a job, updates `intent`: the hero fights if somebody works at the job, and otherwise begins to
    /// work there. Does nothing if `targetMarch` is set.
    void UpdateGatheringIntent();
    /// Fills `data` with what the march selection dialog shows about the target.
    void Populate(const DictionaryRef& data) const;

    Ref<Site> site;
    ConflictType conflictType = ConflictType::ADVERSARIAL;
    Intent intent{};
    /// A rally to join, or a march to attack. Null if the target is only a site.
    Ref<March> targetMarch;
    /// The interior id of the building on the target's tile, or `MapRoot::noBuilding`. Null until the map's files have
    /// been read.
    std::optional<int> interiorId;

private:
    void PopulateTargetMarch(const DictionaryRef& data) const;
    void PopulateTargetSite(const DictionaryRef& data) const;
    void PopulateResourceNode(const DictionaryRef& data) const;
    void PopulatePve(const DictionaryRef& data) const;
    void PopulateUserCity(const DictionaryRef& data) const;
    void PopulateRewardDump(const DictionaryRef& data) const;
    void PopulateAvatar(const DictionaryRef& data) const;
};

} // namespace Pellory
