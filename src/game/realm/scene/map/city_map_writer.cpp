/*
 * Turns the text map of a city into the contents of its files: FlatBuffers for properties and map
 * groups, XML for blocks and the minimap, SVG pictures and a JSON list of plots.
 * `CityMapWriter::Write` creates a `Writer`, whose constructor checks the source and counts blocks
 * and groups. `WriteFiles` then runs the steps, which share the `files` dictionary and read tiles
 * through `CharacterAt`. Coordinates count up from the south, while the source's lists begin in
 * the north, so rows are flipped on reading.
 */
#include "game/realm/scene/map/city_map_writer.h"

#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/map/bespoke_grid_wrapper.h"
#include "game/realm/scene/map/map_file.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

using Files = Dictionary<std::string, std::string>;

constexpr const char* generatedFileNotice = "<!-- Made from maps/city.json by make_map. -->\n";

// A tile for a building, counted from the left and bottom edges of the whole map, even if it was
// found in a single block. An `interiorType` of 0 means that there is no building.
struct Plot {
    int x;
    int y;
    int interiorType;
};

// Copies the bytes unchanged, zero bytes included, so that binary and text files fit in the same
// dictionary.
template <class Bytes>
std::string ToText(const Bytes& bytes) {
    return {bytes.begin(), bytes.end()};
}

class Writer {
public:
    // Throws before any file is made if the source has the wrong shape. With 48 rows of 48 tiles,
    // blocks of 8 and groups of 3, 48 is a multiple of 24, which gives 6 blocks and 2 groups along
    // each side.
    explicit Writer(const MapSource& source) : source(source), folder("maps/" + ToLower(source.name) + "/") {
        const size_t size = source.tiles.size();
        const auto isSquare = [size](const std::string& row) { return row.size() == size; };
        // The sizes are checked first, because a product of 0 would make the remainder undefined.
        if (source.blockSize <= 0 || source.groupSize <= 0 || size % (source.blockSize * source.groupSize) != 0 ||
            !std::ranges::all_of(source.tiles, isSquare))
            throw DataError("A map is a square of whole map groups");
        blockCount = static_cast<int>(size) / source.blockSize;
        groupCount = blockCount / source.groupSize;
        // Counts the rows of `zones`, not their entries. A row that is too short makes `at` throw
        // in `WriteGroup`.
        if (std::ssize(source.zones) != blockCount)
            throw DataError("A map has a zone for each block");
    }

    Files WriteFiles() {
        WriteProperties();
        std::vector<std::string> sceneryFiles, zoneFiles;
        for (int y = 0; y < groupCount; ++y) {
            for (int x = 0; x < groupCount; ++x)
                WriteGroup(x, y, sceneryFiles, zoneFiles);
        }
        for (int y = 0; y < blockCount; ++y) {
            for (int x = 0; x < blockCount; ++x)
                WriteBlock(x, y);
        }
        // The groups must be written before this, because `WriteGroup` fills the two lists.
        files[folder + "root.xml"] =
            generatedFileNotice + Format("<MapRoot mapName=\"{0}\" mapProperties=\"{1}\"\n         mapGroups=\"{2}\"\n"
                                         "         mapGroupLayerZones=\"{3}\"/>\n",
                                         source.name, Address("properties"), Join(sceneryFiles, ", "),
                                         Join(zoneFiles, ", "));
        WriteMinimap();
        WritePlots();
        return files;
    }

private:
    std::string Address(const std::string& file) const { return folder + file; }

    /// Returns the character of a tile. The tiles around the map have the same character as the nearest tile on the
    /// map.
    char CharacterAt(int x, int y) const {
        const int last = static_cast<int>(source.tiles.size()) - 1;
        // `y` grows to the north, but row 0 is the northernmost, so the index is flipped. On a map
        // with 48 rows, y = 0 reads row 47, and y = -1 is clamped to the same row.
        const std::string& row = source.tiles.at(last - std::clamp(y, 0, last));
        return row.at(std::clamp(x, 0, last));
    }

    // Goes row by row from the bottom. The plots keep the coordinates of the whole map, so callers
    // subtract `left` and `bottom` to get positions in a block.
    std::vector<Plot> PlotsIn(int left, int bottom, int size) const {
        std::vector<Plot> plots;
        for (int y = bottom; y < bottom + size; ++y) {
            for (int x = left; x < left + size; ++x) {
                const char character = CharacterAt(x, y);
                // 'o' is a plot without a building, and a digit is the interior type of a building.
                if (character == 'o')
                    plots.push_back({x, y, /*interiorType=*/0});
                else if (std::isdigit(static_cast<unsigned char>(character)))
                    plots.push_back({x, y, /*interiorType=*/character - '0'});
            }
        }
        return plots;
    }

    void WriteProperties() {
        auto builder = FlatBufferUtility::CreateFlatBufferBuilder(64);
        const auto groupSide = static_cast<uint16_t>(source.groupSize);
        const auto groupsPerSide = static_cast<uint16_t>(groupCount);
        const auto table = MapTables::CreateMapProperties(builder, static_cast<uint16_t>(source.blockSize), groupSide,
                                                          groupSide, groupsPerSide, groupsPerSide);
        files[folder + "properties.bin"] = ToText(FlatBufferUtility::FinishAndBuild(builder, table));
    }

    // Stores a map group with one layer under `name`. `type` must match the table that `makeLayer`
    // creates, because `Union` drops the type from the offset.
    template <class MakeLayer>
    std::string WriteLayer(const std::string& name, int groupX, int groupY, MapTables::Layer type,
                           MakeLayer makeLayer) {
        auto builder = FlatBufferUtility::CreateFlatBufferBuilder(1024);
        // FlatBuffers can't nest the building of tables, so the layer must be finished before the
        // group is begun.
        const auto layer = makeLayer(builder).Union();
        const auto group = MapTables::CreateMapGroup(builder, static_cast<uint16_t>(groupX * source.groupSize),
                                                     static_cast<uint16_t>(groupY * source.groupSize), type, layer);
        files[folder + name + ".bin"] = ToText(FlatBufferUtility::FinishAndBuild(builder, group));
        return Address(name);
    }

    /// Writes the two files of a map group, and adds their addresses to the lists.
    void WriteGroup(int groupX, int groupY, std::vector<std::string>& sceneryFiles,
                    std::vector<std::string>& zoneFiles) {
        std::vector<std::string> blockAddresses;
        std::vector<int> zoneIds;
        // Both lists are filled in the same pass, so that an index means the same block in each.
        // With groups of 3, block (4, 2) belongs to group (1, 0) and has index 2 * 3 + 1 = 7.
        for (int y = groupY * source.groupSize; y < (groupY + 1) * source.groupSize; ++y) {
            for (int x = groupX * source.groupSize; x < (groupX + 1) * source.groupSize; ++x) {
                blockAddresses.push_back(Address(Format("block_{0}_{1}", x, y)));
                // The list of zones begins with the top row.
                zoneIds.push_back(source.zones.at(blockCount - 1 - y).at(x));
            }
        }
        const auto makeSceneryLayer = [&](auto& builder) {
            return MapTables::CreateGridReferenceLayer(builder, builder.CreateVectorOfStrings(blockAddresses));
        };
        const auto makeZoneLayer = [&](auto& builder) {
            return MapTables::CreateZoneLayer(builder, builder.CreateVector(zoneIds));
        };
        const std::string suffix = Format("_{0}_{1}", groupX, groupY);
        sceneryFiles.push_back(
            WriteLayer("grids" + suffix, groupX, groupY, MapTables::Layer::GridReferenceLayer, makeSceneryLayer));
        zoneFiles.push_back(WriteLayer("zones" + suffix, groupX, groupY, MapTables::Layer::ZoneLayer, makeZoneLayer));
    }

    // The grid in the .bin file gets the buildings alone, and is written even if there are none.
    // The XML also has the empty plots and the tiles' characters.
    void WriteBlock(int blockX, int blockY) {
        const int size = source.blockSize, left = blockX * size, bottom = blockY * size;
        const std::string name = Format("block_{0}_{1}", blockX, blockY);
        std::string rows, plots;
        // Also writes the tiles around the block, because its roads and other ground continue there.
        for (int y = bottom + size; y >= bottom - 1; --y) {
            // An XML parser turns a line break in an attribute into a space, which then separates
            // the rows. A block of 8 tiles gives 10 rows of 10 characters.
            rows += "\n    ";
            for (int x = left - 1; x <= left + size; ++x)
                rows += CharacterAt(x, y);
        }
        std::vector<CoordAssignable> buildings;
        for (const Plot& plot : PlotsIn(left, bottom, size)) {
            const int x = plot.x - left, y = plot.y - bottom;
            const Vector3 middle = RealmUtility::GetTileCenterPosition({x, y});
            plots += Format("  <{0} x=\"{1}\" y=\"{2}\" position=\"{3} 0 {4}\"",
                            plot.interiorType ? "Building" : "Plot", x, y, middle.x, middle.z);
            if (plot.interiorType) {
                plots += Format(" interiorType=\"{0}\"", plot.interiorType);
                buildings.push_back({x, y, plot.interiorType});
            }
            plots += "/>\n";
        }
        files[folder + name + ".bin"] = ToText(BespokeGridExtensions::GetBespokeGridBytes(Address(name), buildings));
        files[folder + name + ".xml"] =
            generatedFileNotice + Format("<CityBlock tiles=\"{0}\">\n{1}</CityBlock>\n", rows, plots);
    }

    void WriteMinimap();
    std::string PictureOf(int left, int bottom, int size) const;
    /// Returns the XML of the marks that show the buildings of one block on the minimap.
    std::string BuildingMarksIn(int left, int bottom) const;

    /// Writes the list of plots for the local server. The plots nearest to the centre come first, because new players
    /// move in there.
    void WritePlots() {
        const int size = static_cast<int>(source.tiles.size()), centre = size / 2;
        std::vector<Plot> plots = PlotsIn(0, 0, size);
        // Squared distances give the same order as distances. On a map 48 tiles wide the centre is
        // 24, so the plot at (26, 23) gets 4 + 1 = 5. Ties are ordered by x and then y, so that
        // the same map gives the same list.
        SortBy(plots, [centre](const Plot& plot) {
            const int x = plot.x - centre, y = plot.y - centre;
            return std::tuple(x * x + y * y, plot.x, plot.y);
        });
        std::vector<std::string> lines;
        for (const Plot& plot : plots)
            lines.push_back(Format(plot.interiorType ? R"(  {{"x": {0}, "y": {1}, "interior_type": {2}}})"
                                                     : R"(  {{"x": {0}, "y": {1}}})",
                                   plot.x, plot.y, plot.interiorType));
        files["server/plots.json"] = "[\n" + Join(lines, ",\n") + "\n]\n";
    }

    const MapSource& source;
    std::string folder;
    int blockCount = 0;
    int groupCount = 0;
    Files files;
};

/// How the minimap shows the tiles whose character in `MapSource::tiles` is one of `characters`: as areas, or as dots.
struct MinimapColor {
    const char* characters;
    const char* color;
    // In tiles. It is the diameter of a dot, whereas an area grows by half of it on each side.
    // Above 2 for areas, or about 3 for dots, the one extra tile that `PictureOf` draws around a
    // block would no longer be enough.
    double strokeWidth;
    bool isDotted = false;
};

// The order matters, because SVG paints later paths over earlier ones: the dots come last and lie
// on top of the areas. Tiles with other characters show the background.
constexpr std::array minimapColors{
    MinimapColor{"w", "#F2D375", 0.2},       MinimapColor{",u", "#FBE3A7", 0.9},
    MinimapColor{"~s", "#67C6F0", 0.5},      MinimapColor{":i", "#F4E3C3", 0.01},
    MinimapColor{"=", "#FFFFFF", 0.01},      MinimapColor{"TP", "#3FA653", 1.1, true},
    MinimapColor{"o", "#E0508F", 1.3, true}, MinimapColor{"123456789", "#8B6CF0", 1.9, true},
};

std::string Writer::PictureOf(int left, int bottom, int size) const {
    std::string svg = Format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"320\" height=\"320\" "
                             "viewBox=\"0 0 {0} {0}\">\n  <path d=\"M0 0h{0}v{0}H0z\" fill=\"#8FDB7E\"/>\n",
                             size);
    for (const MinimapColor& look : minimapColors) {
        const auto isShown = [&](int column, int row) {
            // Rows of the picture go down, but the map's `y` goes up. With bottom = 16 and size =
            // 8, row 0 is y = 23, and row -1 is y = 24, in the next block.
            const char character = CharacterAt(left + column, bottom + size - 1 - row);
            return std::string_view(look.characters).find(character) != std::string::npos;
        };
        std::string path;
        // Also draws the tiles just outside the picture, because the coloured area or the dot of a tile is a little
        // larger than the tile, and extends into the picture.
        for (int row = -1; row <= size; ++row) {
            for (int column = -1; column <= size; ++column) {
                if (!isShown(column, row))
                    continue;
                if (look.isDotted) {
                    // A very short line with round ends is a dot.
                    path += Format("M{0} {1}h.01", column + 0.5, row + 0.5);
                    continue;
                }
                // Joins neighbouring tiles into one rectangle and leaves `column` at its last
                // tile, so that the outer loop goes on after it. Columns 2 to 4 in row 5 give a
                // width of 3 and the path M2 5h3v1H2z.
                const int firstColumn = column;
                while (column < size && isShown(column + 1, row))
                    ++column;
                const int width = column - firstColumn + 1;
                const std::string rectangle = Format("M{0} {1}h{2}v1H{0}z", firstColumn, row, width);
                path += rectangle;
            }
        }
        if (!path.empty())
            svg += Format("  <path d=\"{0}\" fill=\"{1}\" stroke=\"{1}\" stroke-width=\"{2}\" stroke-linecap=\"round\" "
                          "stroke-linejoin=\"round\"/>\n",
                          path, look.color, look.strokeWidth);
    }
    return svg + "</svg>\n";
}

std::string Writer::BuildingMarksIn(int left, int bottom) const {
    std::string marks;
    for (const Plot& plot : PlotsIn(left, bottom, source.blockSize)) {
        if (plot.interiorType == 0)
            continue;
        constexpr int firstInteriorType = 1;
        // Type 3 reads the category at index 2. A type without a category makes `at` throw, and
        // then no files are returned.
        const std::string category = ToLower(EnumName(source.categories.at(plot.interiorType - firstInteriorType)));
        const Vector3 middle = RealmUtility::GetTileCenterPosition({plot.x - left, plot.y - bottom});
        // `slot` names the layer of the minimap to which the mark belongs. There is one for each category.
        marks +=
            Format("  <MinimapMark slot=\"{0}\" category=\"{0}\" place=\"{1} {2}\"/>\n", category, middle.x, middle.z);
    }
    return marks;
}

// Labels keep fractions of a block: with blocks of 8, a label at x = 20 gets the segment position
// 2.5.
void Writer::WriteMinimap() {
    // `tiles` lists the pictures of the minimap, one for each block.
    std::string labels, tiles;
    // The `segment` of a label is its position, counted in blocks.
    for (const MapLabel& label : source.labels)
        labels +=
            Format("      <ZoneTextSegment text=\"{0}\" segment=\"{1} {2}\"/>\n", label.text,
                   label.x / static_cast<float>(source.blockSize), label.y / static_cast<float>(source.blockSize));
    for (int y = 0; y < blockCount; ++y) {
        for (int x = 0; x < blockCount; ++x) {
            const std::string name = Format("minimap_{0}_{1}", x, y);
            files[folder + name + ".svg"] = PictureOf(x * source.blockSize, y * source.blockSize, source.blockSize);
            tiles += Format("    <MapTileAsset address=\"{0}\" index=\"{1} {2}\"", Address(name), x, y);
            // Blocks without buildings get no file of marks, so their entry must not have a
            // `template` either.
            if (const std::string marks = BuildingMarksIn(x * source.blockSize, y * source.blockSize); !marks.empty()) {
                const std::string marksName = Format("minimap_marks_{0}_{1}", x, y);
                files[folder + marksName + ".xml"] =
                    generatedFileNotice + Format("<MinimapPicture marks=\"true\">\n{0}</MinimapPicture>\n", marks);
                tiles += Format(" template=\"{0}\"", Address(marksName));
            }
            tiles += "/>\n";
        }
    }
    files[folder + "minimap_labels.xml"] =
        generatedFileNotice +
        Format("<MinimapZoneLayoutConfig>\n  <zoneLabelCoordinates>\n{0}  </zoneLabelCoordinates>\n"
               "</MinimapZoneLayoutConfig>\n",
               labels);
    // The minimap's tiles are the pictures of blocks, so `mapSizeInTiles` is 6 for a map of 48
    // tiles with blocks of 8.
    files[folder + "minimap.xml"] =
        generatedFileNotice +
        Format("<MinimapConfig mapName=\"{0}\" mapSizeInTiles=\"{1} {1}\" zoneLayout=\"{2}\"\n"
               "               offMapTileAsset=\"Realm/OffMap\">\n  <mapTileAssets>\n{3}  </mapTileAssets>\n"
               "</MinimapConfig>\n",
               source.name, blockCount, Address("minimap_labels"), tiles);
}

} // namespace

// The temporary `Writer` lives until the end of this statement, so its reference to `source` stays
// valid.
Dictionary<std::string, std::string> CityMapWriter::Write(const MapSource& source) {
    return Writer(source).WriteFiles();
}

void MapLabel::Describe(Fields<MapLabel>& fields) {
    fields.Add("text", &MapLabel::text).Add("x", &MapLabel::x).Add("y", &MapLabel::y);
}

// The keys are the names used in the JSON file, so a key changed here must be changed there too.
void MapSource::Describe(Fields<MapSource>& fields) {
    fields.Add("name", &MapSource::name)
        .Add("block_size", &MapSource::blockSize)
        .Add("group_size", &MapSource::groupSize)
        .Add("zones", &MapSource::zones)
        .Add("labels", &MapSource::labels)
        .Add("categories", &MapSource::categories)
        .Add("tiles", &MapSource::tiles);
}

} // namespace Pellory
