/*
 * Maps the item records to their keys in the data and decides which C++ type an item is read as.
 * `ChooseKind` looks at the item's "type" and creates the matching object. Each subclass inherits
 * the field list of `CounterUnit` and adds its own keys, so a shared field is described just once.
 */
#include "game/inventory/records/counter_unit.h"

#include "runtime/fields.h"
#include "runtime/format.h"

#include <algorithm>

namespace Pellory {
namespace {

// Looks up "type" in the raw dictionary instead of in a record, because the object that will hold
// the fields doesn't exist yet. `pathInErrors` lives until the function returns, so it also covers
// the conversion of the value.
Ref<CounterUnit> ChooseKind(const DictionaryRef& data, ReadContext& context) {
    const ReadContext::Step pathInErrors(context, "type");
    switch (FromValue<CounterUnit::Type>(data.Get("type"), context)) {
    case CounterUnit::Type::Avatar: return New<AvatarCounterUnit>();
    // Both hero item types, 101 and 200, need the list of valid heroes and therefore share one
    // subclass. Code that must tell them apart has to check `type`.
    case CounterUnit::Type::HeroExperienceItem:
    case CounterUnit::Type::HeroTierItem: return New<HeroCounterUnit>();
    case CounterUnit::Type::Energy: return New<EnergyCounterUnit>();
    case CounterUnit::Type::SpeedupToken: return New<SpeedupTokenCounterUnit>();
    case CounterUnit::Type::ResourceToken: return New<ResourceTokenCounterUnit>();
    case CounterUnit::Type::RealmTransfer: return New<RealmTransferCounterUnit>();
    case CounterUnit::Type::RaidEnergy: return New<RaidEnergyCounterUnit>();
    // Types without extra fields stay plain `CounterUnit` objects. A `Shield` (106), for example,
    // ends up here. A new subclass needs its own case above and a place in the `ChooseAmong` list
    // below; otherwise its items arrive here and lack the added fields.
    default: return New<CounterUnit>();
    }
}

} // namespace

std::string CounterUnit::ToString() const {
    return Format("{0}: {1}", id, name);
}

// The strings are the keys in the data, so a member can be renamed freely, but a key can't.
// `ChooseKind` is attached to the base type, so code that reads a `CounterUnit` can receive a
// subclass.
void CounterUnit::Describe(Fields<CounterUnit>& fields) {
    fields.Add("id", &CounterUnit::id)
        .Add("base_id", &CounterUnit::baseId)
        .Add("type", &CounterUnit::type)
        .Add("sort_type", &CounterUnit::sortType)
        .Add("name", &CounterUnit::name)
        .Add("description", &CounterUnit::description)
        .Add("asset_name", &CounterUnit::assetName)
        .Add("foreground_asset", &CounterUnit::foregroundAsset)
        .Add("background_asset", &CounterUnit::backgroundAsset)
        .Add("display_properties", &CounterUnit::displayProperties)
        .Add("cost", &CounterUnit::cost)
        .Add("points_cost", &CounterUnit::pointsCost)
        .Add("rarity", &CounterUnit::rarity)
        .Add("lifetime", &CounterUnit::lifetime)
        .Add("max_count", &CounterUnit::maxCount)
        .Add("activate_count", &CounterUnit::activateCount)
        .Add("inventory_category_id", &CounterUnit::inventoryCategoryId)
        .Add("value", &CounterUnit::value)
        .Add("invisible", &CounterUnit::invisible)
        .Add("is_giftable", &CounterUnit::isGiftable)
        .Add("active", &CounterUnit::active)
        .Add("target_radius", &CounterUnit::targetRadius)
        .Add("teleport_type", &CounterUnit::teleportType)
        .Add("teleport_target_type", &CounterUnit::teleportTargetType)
        .Add("biome_id", &CounterUnit::biomeId)
        .ChooseAmong<AvatarCounterUnit, HeroCounterUnit, EnergyCounterUnit, SpeedupTokenCounterUnit,
                     ResourceTokenCounterUnit, RealmTransferCounterUnit, RaidEnergyCounterUnit>(ChooseKind);
}

void AvatarCounterUnit::Describe(Fields<AvatarCounterUnit>& fields) {
    fields.Inherit<CounterUnit>()
        .Add("free", &AvatarCounterUnit::free)
        .Add("starter_avatar", &AvatarCounterUnit::starterAvatar)
        .Add("thumbnail_asset", &AvatarCounterUnit::thumbnailAsset)
        .Add("half_body_foreground_asset", &AvatarCounterUnit::halfBodyForegroundAsset)
        .Add("half_body_background_asset", &AvatarCounterUnit::halfBodyBackgroundAsset);
}

// A null list accepts every hero, but an empty list accepts none. With the list {3, 7}, hero 7 is
// found once and passes, while hero 5 is found zero times and fails.
bool HeroCounterUnit::ValidForHero(int heroType) const {
    return !validHeroTypes || std::ranges::count(*validHeroTypes, heroType) > 0;
}

void HeroCounterUnit::Describe(Fields<HeroCounterUnit>& fields) {
    fields.Inherit<CounterUnit>().Add("valid_hero_types", &HeroCounterUnit::validHeroTypes);
}

void EnergyCounterUnit::Describe(Fields<EnergyCounterUnit>& fields) {
    fields.Inherit<CounterUnit>().Add("energy_type", &EnergyCounterUnit::energyType);
}

void SpeedupTokenCounterUnit::Describe(Fields<SpeedupTokenCounterUnit>& fields) {
    fields.Inherit<CounterUnit>().Add("speedup_timer_type", &SpeedupTokenCounterUnit::speedupTimerType);
}

// `resourceType` is a plain int, so it must be converted before it is compared with a
// `ResourceInfo::Type`.
void ResourceTokenCounterUnit::Describe(Fields<ResourceTokenCounterUnit>& fields) {
    fields.Inherit<CounterUnit>().Add("resource_type", &ResourceTokenCounterUnit::resourceType);
}

void RealmTransferCounterUnit::Describe(Fields<RealmTransferCounterUnit>& fields) {
    fields.Inherit<CounterUnit>()
        .Add("required_count", &RealmTransferCounterUnit::requiredCount)
        .Add("generic", &RealmTransferCounterUnit::generic)
        .Add("eligible_shards", &RealmTransferCounterUnit::eligibleShards)
        .Add("to_home_shard", &RealmTransferCounterUnit::toHomeShard)
        .Add("update_home_world", &RealmTransferCounterUnit::updateHomeWorld)
        .Add("cooldown_period", &RealmTransferCounterUnit::cooldownPeriod)
        .Add("override_max_might_requirement", &RealmTransferCounterUnit::overrideMaxMightRequirement);
}

// Uses the same key as `EnergyCounterUnit`, but with a different meaning. Here the value is the
// subclass's own enum, where 1 is `Secondary`; there 1 is `Energy::Type::PVE`.
void RaidEnergyCounterUnit::Describe(Fields<RaidEnergyCounterUnit>& fields) {
    fields.Inherit<CounterUnit>().Add("energy_type", &RaidEnergyCounterUnit::energyType);
}

} // namespace Pellory
