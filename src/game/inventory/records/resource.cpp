/*
 * Maps the resource records to their keys in the data: the table entry, the player's stock and the
 * recoverable losses.
 */
#include "game/inventory/records/resource.h"

#include "runtime/fields.h"

namespace Pellory {

void ResourceInfo::Describe(Fields<ResourceInfo>& fields) {
    fields.Add("type", &ResourceInfo::type)
        .Add("name", &ResourceInfo::name)
        .Add("description", &ResourceInfo::description)
        .Add("is_lootable", &ResourceInfo::isLootable)
        .Add("style_json", &ResourceInfo::styleJson);
}

// Both caps are optional, so a missing cap differs from 0 here. `UserResourceExtension` treats a
// missing `production_cap` like 0.
void UserResource::Describe(Fields<UserResource>& fields) {
    fields.Add("resource_type", &UserResource::resourceType)
        .Add("amount", &UserResource::amount)
        .Add("rate", &UserResource::rate)
        .Add("cap", &UserResource::cap)
        .Add("production_cap", &UserResource::productionCap)
        .Add("production_start_time", &UserResource::productionStartTime);
}

// Has one fixed key per resource, so a new `ResourceType` needs a field and a key here.
void RecoveryResources::Describe(Fields<RecoveryResources>& fields) {
    fields.Add("res1", &RecoveryResources::res1)
        .Add("res2", &RecoveryResources::res2)
        .Add("res3", &RecoveryResources::res3)
        .Add("res4", &RecoveryResources::res4);
}

} // namespace Pellory
