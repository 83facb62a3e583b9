#include "localserver/home/rooms.h"

#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* landsKey = "user_lands";
constexpr int builtState = 600;
constexpr int bedroomType = 10;

/// Adds a bedroom to the player's home, unless it is already there. Bedrooms don't have to be built. The id of a
/// bedroom's land is that of its building.
void EnsureBedroom(const Player& player, const Value& building) {
    if (const std::string id = building.Get("id").ToString(); !player.Rows(landsKey).Contains(id))
        player.Rows(landsKey)[id] = DictionaryRef{{"land_id", building.Get("id")},
                                                  {"state", builtState},
                                                  {"building_id", building.Get("id")},
                                                  {"building_level", 1},
                                                  {"row_version", 1}};
}

/// Adds all bedrooms whose prerequisites the player meets.
void AddUnlockedBedrooms(const Player& player) {
    for (const auto& [id, building] : World::Table("buildings").AsDictionary()) {
        if (building.Get("type") == Value(bedroomType) &&
            AreMet(player, PrerequisitesOfRoom(building.Get("stats").Get("1"), /*level=*/1)))
            EnsureBedroom(player, building);
    }
}

bool IsOccupied(const Player& player, const Value& landId) {
    return std::ranges::any_of(player.Rows("user_heroes"),
                               [&](const auto& entry) { return entry.value.Get("post_id") == landId; });
}

Value StateOfLand(const Player& player, const std::string& id) {
    const Value& land = player.Row(landsKey, id);
    // "land_states" prerequisites compare a single number. For a built room, it is 600 plus the level.
    return land.Get("state").AsOrDefault<int>() + land.Get("building_level").AsOrDefault<int>();
}

float AttributeOfRooms(const Player& player, const std::string& attribute) {
    float sum = 0;
    const Value& buildings = World::Table("buildings");
    for (const auto& [id, land] : player.Rows(landsKey)) {
        const Value& stats = buildings.Get(land.Get("building_id").ToString()).Get("stats");
        sum += stats.Get(land.Get("building_level").ToString()).Get("attributes").Get(attribute).AsOrDefault<float>();
    }
    return sum;
}

const Feature feature([](Game& game) {
    game.AddMember({.key = landsKey});
    // Adds the bedrooms that are missing in older saves, in which a player can have more heroes than bedrooms.
    game.OnStart(AddMissingBedrooms);
    game.AddPrerequisite("land_states", StateOfLand);
    game.AddAttributeSource(AttributeOfRooms);
});

} // namespace

const Value& PrerequisitesOfRoom(const Value& stats, int level) {
    const auto requirementId = stats.Get("level_requirement_id").TryAs<int>();
    if (!requirementId)
        return Value::Null();
    return World::RequireRow("requirements", *requirementId).Get("levels").Get(ToText(level)).Get("prerequisites");
}

void AddMissingBedrooms(const Player& player) {
    auto neededBedrooms = std::ranges::count_if(player.Rows("user_heroes"), [](const auto& entry) {
        return IsHired(entry.value) && entry.value.Get("post_id").IsNull();
    });
    for (const auto& [id, building] : World::Table("buildings").AsDictionary()) {
        if (neededBedrooms <= 0)
            return;
        const bool isBedroom = building.Get("type") == Value(bedroomType);
        if (!isBedroom || IsOccupied(player, building.Get("id")))
            continue;
        // If the home already has this bedroom, it still counts, because no hero lives there.
        EnsureBedroom(player, building);
        --neededBedrooms;
    }
}

Value FindFreeBedroom(const Player& player) {
    for (const auto& [id, building] : World::Table("buildings").AsDictionary()) {
        const bool isBedroom = building.Get("type") == Value(bedroomType);
        const bool isInHome = player.Rows(landsKey).Contains(id);
        if (isBedroom && isInHome && !IsOccupied(player, building.Get("id")))
            return building.Get("id");
    }
    return nullptr;
}

void SetRoomLevel(const Player& player, int landId, int level) {
    const DictionaryRef land = player.Row(landsKey, landId).AsDictionary();
    land["building_level"] = level;
    const Value& stats =
        World::RequireRow("buildings", land.At("building_id").As<int>()).Get("stats").Get(ToText(level));
    // Things that this level unlocks can have this requirement as a prerequisite.
    if (const auto requirementId = stats.Get("level_requirement_id").TryAs<int>())
        Grant(player, {RewardType::Requirement, *requirementId, level});
    AddUnlockedBedrooms(player);
    UpdateHome(player);
}

} // namespace LocalServer
