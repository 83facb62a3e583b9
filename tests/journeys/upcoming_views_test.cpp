#include "engine/assets/assets.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class UpcomingViewsTest : public JourneyTest {
protected:
    void SetUp() override {
        // Both views are listed, but only the garden gets a file, so only the shop is still to
        // come.
        WriteData("settings/upcoming_views.xml", R"(<UpcomingViews addresses="Later/Shop, Later/Garden">
            <standIn view="Common/ComingSoonPopup" layer="modal"/></UpcomingViews>)");
        WriteData("views/later/garden.xml", R"(<Popup title="Garden">
            <Button label="Shop"><Lock name="Shop Lock" until="Later/Shop"/></Button>
            <Button label="Garden"><Lock name="Garden Lock" until="Later/Garden"/></Button></Popup>)");
        WriteData("views/later/misspelt.xml", R"(<Node><Lock until="Later/Shopp"/></Node>)");
        JourneyTest::SetUp();
    }
};

TEST_F(UpcomingViewsTest, OnlyAListedViewWithoutAFileIsLockedAndStoodInFor) {
    Present({"Later/Garden", "dialog"});
    EXPECT_TRUE(player.Sees("Shop Lock"));
    EXPECT_FALSE(player.Sees("Garden Lock"));

    bool isDismissed = false;
    ViewManager::Instance().PresentView({"Later/Shop", "modal"}, {}, [&] { isDismissed = true; }, {7});
    player.WaitFor("Coming Soon");
    player.SaveScreenshot("coming_soon");
    player.Tap("Okay");
    EXPECT_TRUE(isDismissed);

    // An unlisted address throws as soon as a lock names it, while presenting it only logs an
    // error.
    EXPECT_THROW(Assets::Instantiate("Later/Misspelt"), DataError);
    ViewManager::Instance().PresentView("Later/Shopp", "modal");
    player.Settle();
    EXPECT_THAT(log.TakeErrors(), testing::Contains(testing::HasSubstr("Later/Shopp")));
}

} // namespace
} // namespace Pellory
