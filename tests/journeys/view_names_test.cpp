#include "engine/assets/assets.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "tests/journeys/journey_fixture.h"
#include "tests/journeys/view_names.h"
#include "ui/widgets/abstract_widget_populator.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class ViewNamesTest : public JourneyTest {
protected:
    /// Returns the callbacks that the view's controls call, but that no populator of the view has.
    std::vector<std::string> UnansweredCalls(const ViewNames& names) {
        std::vector<Handle<AbstractWidgetPopulator>> populators;
        std::vector<Handle<SceneNode>> trees;
        HashSet<const CatalogueEntry*> files = names.Files();
        const Catalogue& catalogue = Catalogue::Current();
        // The HUD contains a hidden copy of the menu's entries. Their callbacks belong to the menu's populator, so the
        // menu is added here.
        if (files.Contains(catalogue.FindOfKind("Hud/BottomHud", EntryKind::Node)))
            files.Add(catalogue.FindOfKind("Hud/MainMenu", EntryKind::Node));
        for (const CatalogueEntry* file : files) {
            const std::string path = std::filesystem::path(file->path).replace_extension().string();
            const Handle<SceneNode> tree = Assets::Instantiate(path.substr(path.rfind("/views/") + 1));
            trees.push_back(tree);
            for (const auto& each : tree->GetComponentsInChildren<AbstractWidgetPopulator>(Inactive::Include)) {
                // A populator only registers its callbacks once it is active.
                for (Handle<SceneNode> node = &each->Node(); node; node = node->Parent())
                    node->SetActive(true);
                // A timer only registers its callbacks when it receives data.
                if (const auto timer = each.As<TimerWidgetPopulator>())
                    timer->OnBaseDictionaryChangeFromParent({});
                populators.push_back(each);
            }
        }
        std::vector<std::string> unanswered;
        for (const auto& [call, place] : names.Calls()) {
            const auto answers = [&](const auto& each) { return static_cast<bool>(each->GetCallback(call, true)); };
            if (std::ranges::none_of(populators, answers))
                unanswered.push_back(place + ": " + call);
        }
        for (const Handle<SceneNode>& tree : trees)
            tree->DestroyImmediately();
        return unanswered;
    }
};

TEST_F(ViewNamesTest, EveryShippedCallIsAnsweredByAPopulatorOfItsView) {
    for (const CatalogueEntry& entry : Catalogue::Current().Entries()) {
        // Skips the samples for developers. One of them adds its callbacks only when it is opened in the game.
        if (ViewNames::IsView(entry) && entry.path.parent_path().filename() != "samples")
            EXPECT_THAT(UnansweredCalls(ViewNames(entry)), IsEmpty()) << entry.path;
    }
    // The views log errors because they were opened without their arguments.
    log.TakeErrors();
    log.TakeWarnings();
}

TEST_F(ViewNamesTest, MisspeltNamesAreFoundWithTheirLines) {
    WriteData("views/shop.xml", R"(<Dialog populator="LogListPopulator" title="Shop">
  <Text key="nmae"/>
  <Text if="is_opne" text="Open"/>
  <Text key="hint" if="hint?"/>
  <Button label="Buy" call="on_byu" args="prcie"/>
</Dialog>)");
    const ViewNames names(*Catalogue::Current().FindOfKind("Shop", EntryKind::Node));
    EXPECT_THAT(UnansweredCalls(names), ElementsAre(EndsWith("shop.xml:5: on_byu")));
    log.TakeErrors();

    Present({"Shop", "dialog"});
    const auto isMissing = [](const std::string& key, const std::string& line) {
        return AllOf(HasSubstr("shop.xml:" + line + " "), EndsWith("the widget data has no \"" + key + "\""));
    };
    EXPECT_THAT(log.TakeErrors(),
                UnorderedElementsAre(isMissing("nmae", "2"), isMissing("is_opne", "3"), isMissing("prcie", "5")));
    CloseAllViews();
}

} // namespace
} // namespace Pellory
