#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A colour on all tiles with one of the signs. It stays `inset` away from where these end, and rounds its corners.
struct CityGround {
    std::string signs;
    Color color;
    float inset = 0;
    float radius = 0;

    static void Describe(Fields<CityGround>& fields);
};

/// What stands on the tiles with a sign: one of the pictures, a little off the middle.
struct CityThing {
    std::string sign;
    std::vector<Ref<Sprite>> sprites;
    /// In world units.
    Vector2 size;
    Vector2 scatter;
    /// Of there being one.
    float chance = 1;

    static void Describe(Fields<CityThing>& fields);
};

/// How the signs of a map's source look. Later grounds lie on earlier ones.
struct CityPalette final : Asset {
    /// Lies under all else.
    Color lawn;
    std::vector<CityGround> grounds;
    std::vector<CityThing> things;

    static void Describe(Fields<CityPalette>& fields);
};

} // namespace Pellory
