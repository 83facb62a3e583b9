/*
 * Tests the sorting and search bar above a list, using a small dialog made for the purpose. The
 * populator fills the grid with three chairs, and the XML hands the bar two of its methods: one
 * refills the real list, the other fills any list it is given. The tests tap the bar and read the
 * chairs back from the shown texts in order.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/model/equipment_utils.h"
#include "runtime/fields.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;

/// Fills a list with three chairs.
class ChairsPopulator : public ViewWidgetPopulator {
public:
    // Clears and fills the same list object that `widgetData` holds. The grid is bound to it, so
    // replacing it would leave the grid with the old one.
    void Refill() {
        cells.Clear();
        AddCells(cells);
    }

    // Takes the target as a parameter, so that a dry run can collect the cells in a list of its
    // own without touching `cells`.
    void AddCells(ListRef list) {
        const auto add = [&](const char* name, int rarity, int level) {
            list.Add(DictionaryRef{
                {"furniture_item_name", name}, {"furniture_rarity", rarity}, {"furniture_item_level_count", level}});
        };
        // Stool and Armchair share rarity 1, so only the level, 2 against 9, can order them.
        // Throne has the lowest level but the highest rarity, which shows that rarity is compared
        // first.
        add("Stool", 1, 2);
        add("Armchair", 1, 9);
        add("Throne", 2, 1);
    }

    static void Describe(Fields<ChairsPopulator>& fields) { fields.Inherit<ViewWidgetPopulator>(); }

protected:
    void RuntimeSetup(const ListRef&) override {
        Refill();
        widgetData["chairs"] = cells;
        widgetData["search_popup_title"] = EquipmentUtils::searchPopupTitle;
        widgetData["search_popup_description"] = EquipmentUtils::searchPopupFurnitureDescription;
        widgetData["search_popup_no_results"] = EquipmentUtils::searchPopupNoResults;
    }

private:
    const ListRef cells;
};

class FurnitureSorting : public JourneyTest {
protected:
    void SetUp() override {
        // The XML refers to the populator and its methods by name, so they must be registered
        // before the dialog is presented.
        TypeRegistry::Instance()
            .Add<ChairsPopulator>()
            .Method("Refill", &ChairsPopulator::Refill)
            .Method("AddCells", &ChairsPopulator::AddCells);
        WriteData("views/chairs.xml", R"xml(
            <Dialog populator="ChairsPopulator" title="Chairs">
              <FurnitureSorting grid="@grid" refill="@root.Refill()" dryRun="@root.AddCells"/>
              <Grid id="grid" key="chairs"><Cell height="88"><Text key="furniture_item_name"/></Cell></Grid>
            </Dialog>)xml");
        JourneyTest::SetUp();
        Present({"Chairs", "dialog"});
    }

    /// Returns the names of the chairs in the list, from top to bottom.
    std::vector<std::string> Chairs() const {
        std::vector<std::string> shown = player.ShownTexts();
        // The dialog also shows its title and buttons. Only the three names are kept, in the order
        // in which they are shown.
        std::erase_if(
            shown, [](const std::string& text) { return text != "Stool" && text != "Armchair" && text != "Throne"; });
        return shown;
    }

    void Search(const std::string& text) {
        player.Tap("Search");
        player.Type("Search Text", text);
        player.Tap("Confirm");
    }
};

TEST_F(FurnitureSorting, SortsByAnyOptionInBothDirections) {
    EXPECT_THAT(Chairs(), ElementsAre("Throne", "Armchair", "Stool")) << "the rarest first, then the highest level";
    // Reverses the whole order, ties included: the level now rises as well, so Stool with level 2
    // comes before Armchair with level 9.
    player.Tap("Direction");
    EXPECT_THAT(Chairs(), ElementsAre("Stool", "Armchair", "Throne"));
    player.Tap("Sort By");
    player.Tap("Name");
    EXPECT_THAT(Chairs(), ElementsAre("Armchair", "Stool", "Throne")) << "the direction stays";
    player.Tap("Direction");
    EXPECT_THAT(Chairs(), ElementsAre("Throne", "Stool", "Armchair"));
}

TEST_F(FurnitureSorting, ASearchIsTakenOnlyIfItFindsSomething) {
    EXPECT_FALSE(player.Sees("Clear Search"));
    Search("arm");
    EXPECT_THAT(Chairs(), ElementsAre("Armchair"));

    // Nothing matches, so the popup stays open after the message and the earlier search for "arm"
    // is not replaced.
    Search("sofa");
    player.WaitFor("No matching items were found");
    player.Tap("Continue");
    EXPECT_TRUE(player.Sees("Search Text")) << "for another try";
    // The letter occurs in Stool and Throne but not in Armchair, the one chair still listed.
    // Finding two proves that the search starts from the full list and ignores case.
    player.Type("Search Text", "t");
    player.Tap("Confirm");
    EXPECT_THAT(Chairs(), ElementsAre("Throne", "Stool")) << "among all of them, not only what was left";

    player.Tap("Clear Search");
    EXPECT_THAT(Chairs(), ElementsAre("Throne", "Armchair", "Stool"));
    EXPECT_FALSE(player.Sees("Clear Search"));
}

} // namespace
} // namespace Pellory
