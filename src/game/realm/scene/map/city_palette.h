#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// One kind of ground, such as a road. It covers the tiles whose character in `MapSource::tiles` is one of
/// `characters`. At its border, it ends `inset` world units before the edge of the tile. `radius` rounds its outer
/// corners, and `inset` its inner ones.
struct CityGround {
    std::string characters;
    Color color;
    float inset = 0;
    float radius = 0;

    static void Describe(Fields<CityGround>& fields);
};

/// One kind of thing in the city, such as a tree. It stands on tiles whose character in `MapSource::tiles` is one of
/// those in `characters`, and is drawn as one of the `sprites`.
struct CityThing {
    std::string characters;
    std::vector<Ref<Sprite>> sprites;
    /// The size of the sprite in world units. Its position is random, at most `scatter` away from the middle of the
    /// tile.
    Vector2 size;
    Vector2 scatter;
    /// The probability, from 0 to 1, that the thing stands on a tile where `characters` allows it.
    float chance = 1;

    static void Describe(Fields<CityThing>& fields);
};

/// Defines how the tiles of the city look, depending on their character in `MapSource::tiles`. The kinds of ground,
/// such as roads, are drawn in the order of `grounds`, so later ones cover earlier ones.
struct CityPalette final : Asset {
    /// The colour of the lawn, which covers the whole city. The `grounds` are drawn on top of it.
    Color lawn;
    std::vector<CityGround> grounds;
    std::vector<CityThing> things;

    static void Describe(Fields<CityPalette>& fields);
};

} // namespace Pellory
