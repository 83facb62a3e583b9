/*
 * Tests how a player pins a place on the map, names the pin, removes it and runs out of room for
 * more. A small populator fills a test screen with the buttons for one tile, and the tests tap
 * them. What is pinned comes from the server's answers: an entry adds a bookmark, a null entry
 * removes it, and the screens follow.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

/// Fills a screen about the tile (12, 34).
struct PlacePopulator : ViewWidgetPopulator {
    static void Describe(Fields<PlacePopulator>& fields) { fields.Inherit<ViewWidgetPopulator>(); }

    void StartRuntimePopulating() override {
        widgetData["realm_coordinates"] = RealmCoordinateChildPopulator::Populate({12, 34});
    }
};

class Pins : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        // The view's XML names its populator as text, so the type has to be registered before a
        // test presents the view.
        TypeRegistry::Instance().Add<PlacePopulator>();
        WriteData("views/place.xml",
                  R"(<Popup populator="PlacePopulator" title="A Place"><RealmCoordinates/></Popup>)");
        WithInterface<RealmTest>::SetUp();
        ReceiveConfig(R"({"max_bookmark_slots": 2})");
    }

    static constexpr const char* create = "game/world/create_bookmark";
    static constexpr const char* remove = "game/world/delete_bookmark";

    const ViewLayerPair place{"Place", "dialog"};
};

TEST_F(Pins, APlaceIsPinnedUnderAChosenNameAndUnpinned) {
    Present(place);
    player.Tap("Pin");
    player.WaitFor("New Pin");
    // The outer spaces are cut off before the name is sent, while the markup and the placeholder
    // stay as typed.
    player.Type("Pin Name", "  <b>Tea</b> {0} ☕ ");
    player.Tap("Save Pin");
    ExpectCall(create, {{"x", 12}, {"y", 34}, {"name", "<b>Tea</b> {0} ☕"}, {"bookmark_type", 0}}).Refuse("Not now");
    player.WaitFor("Not now");
    player.Tap("Okay");

    // A name of spaces alone has nothing left once it is trimmed, so the coordinates take its
    // place.
    player.Type("Pin Name", "   ");
    player.Tap("Save Pin");
    const SentCall call = TakeCall(create);
    EXPECT_EQ(call.Field("name"), "X: 12 Y: 34");
    call.Answer(R"({"bookmarks": {"7": {"bookmark_id": 7, "x": 12, "y": 34, "name": "<b>Tea</b> {0} ☕"}}})");
    player.Settle();
    EXPECT_FALSE(player.Sees("New Pin"));

    player.Tap("Unpin");
    ExpectCall(remove, {{"bookmark_id", 7}}).Answer(R"({"bookmarks": {"7": null}})");
    player.Advance(0.5);
    // The {0} of the name must still be there, so the name may not be treated as a format when the
    // message is made.
    EXPECT_THAT(JourneyDriver::ShownTexts(),
                Contains(AllOf(HasSubstr("removed the pin"), HasSubstr("Tea"), HasSubstr("{0} ☕”."))));
    EXPECT_TRUE(player.Sees("Pin"));
}

TEST_F(Pins, ThereIsRoomForAnyPlaceWhereTheServerNamesNoLimit) {
    // This takes away the limit of 2 from `SetUp`. Without a maximum, the line about pins in use
    // is left out.
    ReceiveConfig("{}");
    Present(place);
    player.Tap("Pin");
    player.WaitFor("New Pin");
    EXPECT_THAT(JourneyDriver::ShownTexts(), testing::Not(Contains(HasSubstr("Pins in use"))));
}

TEST_F(Pins, APlayerWithoutFreePinsIsLedToThem) {
    // Two bookmarks fill both slots that `SetUp` allows, so the next pin is turned down before a
    // name is asked for.
    Receive(R"({"bookmarks": {"1": {"bookmark_id": 1, "x": 1, "y": 1, "name": "Home"},
                              "2": {"bookmark_id": 2, "x": 2, "y": 2, "name": "Park"}}})");
    Present(place);
    player.Tap("Pin");
    player.WaitFor("You've Used All Your Pins");
    EXPECT_TRUE(player.Sees("You use 2 of 2 pins. Remove a pin, and then save this place again."));
    player.Tap("See My Pins");
    player.WaitFor("My Pins");
    player.TapInCell("Park", "Remove Pin");
    ExpectCall(remove, {{"bookmark_id", 2}}).Answer(R"({"bookmarks": {"2": null}})");
    player.Settle();
    EXPECT_FALSE(player.Sees("Park"));
    EXPECT_TRUE(player.Sees("1 / 2"));
    // These buttons do nothing while the city isn't shown.
    player.Tap("Visit");
    player.Tap("Go");
    EXPECT_TRUE(player.Sees("My Pins"));
}

} // namespace
} // namespace Pellory
