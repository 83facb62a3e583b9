/*
 * Finds a building's name, id and level text by its interior type and zone, using one of two
 * tables of the tech tree. `GetInteriorMapping` picks the table, and for the V2 table it also
 * needs a maturity tag, which comes from the tags of the current world that are active now. Both
 * paths search through `FindEntryForZone`. A missing mapping is logged where the search fails and
 * then passed up as null, which the `GetMultiSite` functions turn into -1 or an empty text.
 */
#include "game/realm/records/interior.h"

#include "foundation/logging/logging.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Returns the table's entry for an interior type and a zone of the city. If there is none, this logs an error and
/// returns null.
template <class Entry>
const Entry* FindEntryForZone(const TechTreeDictionary<int, Dictionary<int, Entry>>& table, int interiorType,
                              int zone) {
    // Checked apart from the zone, so that the log tells whether the whole interior type is
    // missing or just this zone.
    if (!table.Contains(interiorType)) {
        Logging::LogError(Format("No interior mapping for {0}", interiorType));
        return nullptr;
    }
    const Entry* entry = table[interiorType].Find(zone);
    // The table can also contain an entry that is null or has no mappings.
    const bool isEmpty = !entry || *entry == Entry();
    if (!isEmpty)
        return entry;
    Logging::LogError(Format("No interior mapping for interior type {0} zone {1}", interiorType, zone));
    return nullptr;
}

} // namespace

void InteriorMapping::Describe(Fields<InteriorMapping>& fields) {
    fields.Add("interior_type", &InteriorMapping::interiorType)
        .Add("ring_id", &InteriorMapping::ringId)
        .Add("interior_id", &InteriorMapping::interiorId)
        .Add("name", &InteriorMapping::name)
        .Add("style", &InteriorMapping::style);
}

Ref<InteriorMapping> InteriorMappingUtils::GetInteriorMapping(int interiorType, int zone) {
    // The choice depends on the whole table and not on this building. Once the V2 table has an
    // entry, a building that it lacks gets null, even if `interiorMappings` contains it.
    if (TechTreeStore::Tables().interiorMappingsV2.IsEmpty())
        return GetInteriorMappingFromInteriorMappings(interiorType, zone);
    return GetInteriorMappingFromInteriorMappingsV2(interiorType, zone, GetWorldMaturityTag());
}

Ref<InteriorMapping> InteriorMappingUtils::GetInteriorMappingFromInteriorMappings(int interiorType, int zone) {
    const Ref<InteriorMapping>* mapping =
        FindEntryForZone(TechTreeStore::Tables().interiorMappings, interiorType, zone);
    return mapping ? *mapping : nullptr;
}

Ref<InteriorMapping> InteriorMappingUtils::GetInteriorMappingFromInteriorMappingsV2(int interiorType, int zone,
                                                                                    const std::string& tag) {
    const auto* mappingsByTag = FindEntryForZone(TechTreeStore::Tables().interiorMappingsV2, interiorType, zone);
    const Ref<InteriorMapping> mapping = mappingsByTag ? mappingsByTag->Get(tag) : nullptr;
    // A missing type or zone has already been logged by `FindEntryForZone`, so this only reports a
    // missing tag. There is no second try with `DEFAULT_MATURITY_TAG`.
    if (mappingsByTag && !mapping)
        Logging::LogError(Format("No interior mapping for {0} zone {1} tag {2}", interiorType, zone, tag));
    return mapping;
}

// Returns the first tag in `worldTags` that passes all three checks, so the list's order decides
// between several. Without a current world no tag passes, and the result is the default.
std::string InteriorMappingUtils::GetWorldMaturityTag() {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    for (const Ref<WorldTag>& tag : RealmStore::Instance().worldTags) {
        const bool isForThisWorld = world && tag->worldId == world->worldId;
        // Both ends belong to the period. A tag from 100 to 200 is active at 100 and at 200, but
        // no longer at 200.5.
        const bool isActive = tag->startDate <= now && now <= tag->endDate;
        const bool isMaturityTag = std::ranges::count(ConfigStore::Config().worldMaturityTags, tag->tag) > 0;
        if (isForThisWorld && isActive && isMaturityTag)
            return tag->tag;
    }
    return DEFAULT_MATURITY_TAG;
}

int InteriorMappingUtils::GetMultiSiteId(int interiorType, int zone) {
    const Ref<InteriorMapping> mapping = GetInteriorMapping(interiorType, zone);
    return mapping ? mapping->interiorId : -1;
}

std::string InteriorMappingUtils::GetMultiSiteName(int interiorType, int zone) {
    const Ref<InteriorMapping> mapping = GetInteriorMapping(interiorType, zone);
    return mapping ? mapping->name : "";
}

// The text is also empty if the mapping exists but its `style` has no level, so a caller can't
// tell the two cases apart.
std::string InteriorMappingUtils::GetMultiSiteLevel(int interiorType, int zone) {
    const Ref<InteriorMapping> mapping = GetInteriorMapping(interiorType, zone);
    return mapping ? InteriorMappingExtension::GetLevel(*mapping) : "";
}

void InteriorTag::Describe(Fields<InteriorTag>& fields) {
    fields.Add("interior_id", &InteriorTag::interiorId)
        .Add("tag", &InteriorTag::tag)
        .Add("active", &InteriorTag::active);
}

} // namespace Pellory
