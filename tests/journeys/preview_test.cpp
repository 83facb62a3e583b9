#include "engine/data/type_registry.h"
#include "game/boot/game_registration.h"
#include "game/common/badges/badge_controller.h"
#include "game/common/ui/view_preview.h"
#include "runtime/files.h"
#include "tests/engine/engine_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

class PreviewTest : public EngineTest {
protected:
    PreviewTest() { RegisterGameTypes(TypeRegistry::Instance()); }
    ~PreviewTest() override {
        AbstractWidgetPopulator::useDesignerData = false;
        BadgeController::BadgeDriverDataSourcesAvailable = true;
    }

    void Open(const std::string& address) {
        ViewPreview::Open(address);
        RunFrames();
        player.WaitForView(address);
    }

    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
};

TEST_F(PreviewTest, TheGalleryShowsTheKit) {
    EXPECT_THROW(ViewPreview::Open("Kit/GalleryCell"), ArgumentError);

    Open("Kit/Gallery");
    EXPECT_TRUE(player.Sees("1,250"));
    for (const auto& [tab, text] : {std::pair{"Cards", "Masonry"}, {"Controls", "2,400"}, {"Texts", "12,480"}}) {
        player.Tap(tab);
        EXPECT_TRUE(player.Sees(text)) << text;
        player.SaveScreenshot("gallery_" + ToLower(tab));
    }
}

TEST_F(PreviewTest, EveryViewWithPreviewDataShowsItWithoutAnError) {
    const std::filesystem::path folder = ShippedDataFolder() / "views";
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file() || ReadFile(file.path()).find("preview=") == std::string::npos)
            continue;
        const std::string address = file.path().lexically_relative(folder).replace_extension().generic_string();
        SCOPED_TRACE(address);
        Open(address);
        EXPECT_THAT(player.ShownTexts(), testing::Not(testing::IsEmpty()));
    }
}

} // namespace
} // namespace Pellory
