#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The tracks on which a piece of furniture improves: A is its level, B its tier and C its rarity.
NAMED_ENUM(EquipmentProgressionType, A = 65, B = 66, C = 67);

/// An entity that can use furniture. The id of a hero is the hero type, and the id of a room is the land id.
NAMED_ENUM(EntityType, Unknown = -1, Hero = 1, Land = 2);

/// The values of `Equipment::equipmentType`. They say whether the furniture is made for heroes or for rooms.
struct EquipmentTypes {
    static constexpr const char* HERO = "hero";
    static constexpr const char* LAND = "land";
};

/// Returns `a`, `b` or `c`, depending on the track. Returns an empty value if the track is unknown.
template <class T>
T SelectByTrack(EquipmentProgressionType track, const T& a, const T& b, const T& c) {
    switch (track) {
    case EquipmentProgressionType::A: return a;
    case EquipmentProgressionType::B: return b;
    case EquipmentProgressionType::C: return c;
    }
    return T();
}

} // namespace Pellory
