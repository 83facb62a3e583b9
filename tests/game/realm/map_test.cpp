/*
 * Checks the way of the map data from the shipped source file, through the grid's bytes, to the
 * answers about a single tile. MapTest instantiates the maps with a small config and asks their
 * controller for a map or a minimap config. The answers come through callbacks, so the tests run
 * frames between asking and reading.
 */
#include "engine/assets/assets.h"
#include "game/realm/scene/map/bespoke_grid_wrapper.h"
#include "game/realm/scene/map/city_map_writer.h"
#include "game/realm/scene/map/map_group_wrapper.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/minimap/minimap_config.h"
#include "runtime/files.h"
#include "tests/game/realm/realm_fixture.h"

namespace Pellory {
namespace {

class MapTest : public RealmTest {
protected:
    void SetUp() override {
        RealmTest::SetUp();
        // Has to be written before Maps is instantiated, so that the controller finds its config.
        WriteData("views/maps.xml", R"(<Node><RealmMapController realmConfig="Realm/RealmConfig"
                                                                 minimapConfigMapping="Realm/MinimapConfigMapping"/></Node>)");
        maps = Assets::Instantiate("Maps")->GetComponent<RealmMapController>();
    }

    // Returns null if the callback hasn't come after five frames, which is why callers assert the
    // result before they dereference it.
    Ref<MapRoot> City() {
        Ref<MapRoot> city;
        maps->GetMap([&](Ref<MapRoot> root) { city = root; }, "City");
        RunFrames(5);
        return city;
    }

    /// Returns three numbers about the building on a tile: its id, the type of its interior, and its zone.
    std::vector<int> BuildingAt(const MapRoot& root, int x, int y) {
        // Both callbacks append here, so the numbers stand in the order in which the callbacks
        // run: the id's comes first, though it is passed last. The frames must run before the
        // return, while this local still exists.
        std::vector<int> answer;
        root.FetchInteriorTypeAndZone(
            x, y, [&](int type, int zone) { answer.insert(answer.end(), {type, zone}); },
            [&](int id) { answer.push_back(id); });
        RunFrames(8);
        return answer;
    }

    Handle<RealmMapController> maps;
};

TEST(CityMapWriter, HasMadeTheShippedFiles) {
    const std::filesystem::path data = ShippedDataFolder();
    const auto source = FromJson<MapSource>(ReadFile(data / CityMapWriter::sourceFile));
    // Writes the files again in memory and compares them with the shipped ones byte for byte.
    // Comparing inside EXPECT_TRUE keeps whole files out of the failure message.
    for (const auto& [path, content] : CityMapWriter::Write(source))
        EXPECT_TRUE(ReadFile(data / path) == content) << path << " is out of date: run make_map";
}

TEST(BespokeGrid, ListsItsBuildingsLastToFirst) {
    // The first and the last entry share the tile {1, 2}, so three entries leave two tiles, and
    // the tile keeps 7 rather than 9.
    const auto bytes = BespokeGridExtensions::GetBespokeGridBytes("Block", {{1, 2, 7}, {3, 4, 8}, {1, 2, 9}});
    const Ref<BespokeGridWrapper> grid = BespokeGridExtensions::GetBespokeGridWrapperFromTextAsset(
        New<TextAsset>(std::string(bytes.begin(), bytes.end())));
    EXPECT_EQ(grid->RelativeCoordsMap().Count(), 2);
    EXPECT_EQ(grid->RelativeCoordsMap().Get({1, 2}), 7);
}

TEST_F(MapTest, TellsWhatIsOnATile) {
    const Ref<MapRoot> city = City();
    ASSERT_TRUE(city);
    EXPECT_EQ(BuildingAt(*city, 35, 35), (std::vector{2, 1, 2}));
    EXPECT_EQ(BuildingAt(*city, 26, 38), (std::vector{1, 1, 1}));
    // Tiles without an interior and tiles outside the map are answered too, with noBuilding for
    // each number, so a caller doesn't wait in vain.
    const std::vector none{MapRoot::noBuilding, MapRoot::noBuilding, MapRoot::noBuilding};
    EXPECT_EQ(BuildingAt(*city, 32, 32), none) << "a plot without interior";
    EXPECT_EQ(BuildingAt(*city, -1, 5), none);
    EXPECT_EQ(BuildingAt(*city, 500, 500), none);
}

TEST_F(MapTest, AWorldWithoutAKnownMapIsShownOnTheShippedOne) {
    LogCapture log;
    std::vector<Ref<MapRoot>> answers;
    // An unknown name and no name at all must both lead to the very map that City returns.
    maps->GetMap([&](Ref<MapRoot> root) { answers.push_back(root); }, "Atlantis");
    maps->GetMap([&](Ref<MapRoot> root) { answers.push_back(root); });
    Ref<MinimapConfig> minimap;
    maps->GetMinimapConfig("Atlantis", /*operations=*/nullptr, [&](Ref<MinimapConfig> config) { minimap = config; });
    RunFrames(5);
    const Ref<MapRoot> city = City();
    ASSERT_TRUE(city);
    EXPECT_EQ(answers, (std::vector{city, city}));
    ASSERT_TRUE(minimap);
    EXPECT_EQ(minimap->mapName, "City");
    EXPECT_THAT(log.TakeErrors(), testing::Contains(testing::HasSubstr("The requested map does not exist: Atlantis")));
}

TEST_F(MapTest, AFileThatCannotBeReadIsNoMap) {
    LogCapture log;
    // Tries an empty file, a file of equal bytes and a very short one. The explicit length 4 keeps
    // the zero bytes, at which a plain literal would end. Each content gives null and one error.
    for (const std::string& content : {std::string(), std::string(40, '\xff'), std::string("\x10\0\0\0", 4)})
        EXPECT_FALSE(BespokeGridExtensions::GetBespokeGridWrapperFromTextAsset(New<TextAsset>(content)));
    EXPECT_THAT(log.TakeErrors(), testing::SizeIs(3));
}

} // namespace
} // namespace Pellory
