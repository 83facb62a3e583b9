/*
 * Registers both instances of the `ArtTestingPopulator` template, each under an explicit name.
 */
#include "game/home/ui/art_testing_populators.h"

#include "engine/data/type_registry.h"

namespace Pellory {

const Registration artTestingPopulators([](TypeRegistry& types) {
    types.Add<ArtTestingRoomPopulator>("ArtTestingRoomPopulator")
        .Add<ArtTestingRazezeRoomPopulator>("ArtTestingRazezeRoomPopulator");
});

} // namespace Pellory
