#include "game/realm/scene/map/city_map_writer.h"
#include "runtime/fields.h"
#include "runtime/files.h"

#include <cstdio>

using namespace Pellory;

// Creates the files in data/maps/city/ and data/server/plots.json from the map's source file, data/maps/city.json.
int main() try {
    const std::filesystem::path data = ShippedDataFolder();
    const auto source = FromJson<MapSource>(ReadFile(data / CityMapWriter::sourceFile), CityMapWriter::sourceFile);
    for (const auto& [path, content] : CityMapWriter::Write(source))
        WriteFileAtomically(data / path, content);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
