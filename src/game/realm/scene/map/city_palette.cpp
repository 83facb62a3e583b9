/*
 * Names the fields of the city's palette for reading it from data, and registers `CityPalette`,
 * which contains the grounds and things, with the type registry.
 */
#include "game/realm/scene/map/city_palette.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void CityGround::Describe(Fields<CityGround>& fields) {
    fields.Add("signs", &CityGround::characters)
        .Add("color", &CityGround::color)
        .Add("inset", &CityGround::inset)
        .Add("radius", &CityGround::radius);
}

// The key of `characters` is "sign" here, but "signs" in `CityGround`, so entries can't be copied
// between the two lists unchanged.
void CityThing::Describe(Fields<CityThing>& fields) {
    fields.Add("sign", &CityThing::characters)
        .Add("sprites", &CityThing::sprites)
        .Add("size", &CityThing::size)
        .Add("scatter", &CityThing::scatter)
        .Add("chance", &CityThing::chance);
}

void CityPalette::Describe(Fields<CityPalette>& fields) {
    fields.Add("lawn", &CityPalette::lawn).Add("grounds", &CityPalette::grounds).Add("things", &CityPalette::things);
}

const Registration cityPalette([](TypeRegistry& types) { types.Add<CityPalette>(); });

} // namespace Pellory
