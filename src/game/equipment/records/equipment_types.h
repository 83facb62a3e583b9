#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The three tracks along which a piece improves: level, tier and rarity.
NAMED_ENUM(EquipmentProgressionType, A = 65, B = 66, C = 67);

/// What wears equipment: a hero, named by its type, or a room, named by its land id.
NAMED_ENUM(EntityType, Unknown = -1, Hero = 1, Land = 2);

/// The kind of entity that a piece is made for.
struct EquipmentTypes {
    static constexpr const char* HERO = "hero";
    static constexpr const char* LAND = "land";
};

/// The one of three values that belongs to a track; an empty value for an unknown track.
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
