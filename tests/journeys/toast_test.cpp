/*
 * Checks how toasts wait, merge and give way, by sending them to the manager and reading the texts
 * that the player then sees. `WatchToasts` turns the passing toasts into a list, so that their
 * order and merged texts can be compared at once. Toasts that arrive while another is shown wait,
 * and may be merged by the rule of their type.
 */
#include "engine/assets/assets.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/toasts/toast_merge_handlers.h"
#include "game/common/ui/alert_popup_populator.h"
#include "tests/foundation/scoped_language.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/views/view_layer_pair_extension.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

PelloryToastManager& Toasts() {
    return PelloryToastManager::Instance();
}

class ToastJourney : public JourneyTest {
protected:
    /// Waits until no more toasts appear, and returns the last text of each toast.
    std::vector<std::string> WatchToasts() {
        // Looks every half second and stops at the first look without a text. Equal texts in a row
        // count once, so two toasts that read the same can't be told apart here.
        std::vector<std::string> messages;
        for (RunSeconds(0.5); !player.ShownTexts().empty(); RunSeconds(0.5)) {
            if (const std::string message = player.ShownTexts().back(); messages.empty() || messages.back() != message)
                messages.push_back(message);
        }
        return messages;
    }
};

TEST_F(ToastJourney, ToastsThatWaitAreMergedByTheRuleOfTheirType) {
    // This toast takes the screen first, so that the following ones wait and can be merged.
    Toasts().ShowToastToPlayer(ToastType::Generic, "First");
    for (int i = 0; i < 3; ++i)
        Toasts().Enqueue(ToastType::ClanTimerHelpReceived, {{"message", "Helped"}, {"message_plural", "{0} helped"}});
    // Each hero keeps one toast with the highest level: Otto's 5, 7 and 6 become 7, while Wren's 3
    // stays.
    for (const auto& [name, level] : {std::pair{"Otto", 5}, {"Wren", 3}, {"Otto", 7}, {"Otto", 6}})
        Toasts().Enqueue(ToastType::HeroLeveledUp,
                         {{"message", Format("{0} {1}", name, level)}, {"name", name}, {"level", level}});
    for (const char* message : {"Far", "Busy", "Far"})
        Toasts().ShowToastToPlayer(ToastType::MarchError, message);
    for (int i = 0; i < 3; ++i)
        Toasts().Enqueue(New<PluralToastDatum>(ToastType::AllySold,
                                               DictionaryRef{{"message", "Sold"}, {"message_plural", "All sold"}}));
    Toasts().ShowToastToPlayer(ToastType::Scouted, {"Ada", "your home"}, {});

    EXPECT_THAT(WatchToasts(), ElementsAre("First", "3 helped", "Otto 7", "Wren 3", "Far", "Busy", "All sold",
                                           "Ada has spied on you. Place: your home"));

    // Nothing is shown now, so the first of the four appears alone and the other three merge while
    // it does.
    for (int i = 0; i < 4; ++i)
        Toasts().Enqueue(ToastType::ClanTimerHelpReceived, {{"message", "Helped"}, {"message_plural", "{0} helped"}});
    EXPECT_THAT(WatchToasts(), ElementsAre("Helped", "3 helped")) << "one after another";
}

TEST_F(ToastJourney, ATypeThatGivesWayEarlyLosesNoToast) {
    for (const char* message : {"First", "Second", "Third"})
        Toasts().ShowToastToPlayer(ToastType::Generic, message);
    for (int i = 0; i < 2; ++i)
        Toasts().Enqueue(ToastType::ClanTimerHelpReceived, {{"message", "Helped"}, {"message_plural", "{0} helped"}});
    // Moves on to the next type while generic toasts still wait. They are shown all the same, and
    // still before the help.
    Toasts().DisplayNextToastType();
    EXPECT_THAT(WatchToasts(), ElementsAre("First", "Second", "Third", "2 helped"));
}

TEST_F(ToastJourney, ATypesOwnTextIsTranslated) {
    // The English text is the key. The toast's arguments count from 1, so `{1}` is Ada and `{2}`
    // is Otto.
    const ScopedLanguage german("de", "Key,German [de]\n{1} has spied on you. Place: {2},{1} war bei {2}.\n");
    Toasts().ShowToastToPlayer(ToastType::Scouted, {"Ada", "Otto"}, {});
    EXPECT_THAT(WatchToasts(), ElementsAre("Ada war bei Otto."));
}

TEST_F(ToastJourney, ATapRunsTheActionOpensTheViewAndClosesTheToast) {
    int actions = 0;
    const Callback<> action = [&] { ++actions; };
    const ListRef alert = ViewLayerPairExtension::ToViewParams(
        {"Common/AlertPopup", "modal"}, AlertPopupPopulator::BuildArgs("Kitchen", "All done", "Okay"));
    Toasts().Enqueue(ToastType::ConstructionComplete,
                     {{"title", "Ready"}, {"message", "Kitchen upgraded to level 3"}, {"present_view_params", alert}});
    Toasts().Enqueue(ToastType::HelpshiftSupport, {{"message", "Answered"}, {"toast_action_method", action}});
    player.WaitFor("Ready");
    player.SaveScreenshot("toast");
    player.TapAt("Ready");
    player.WaitFor("All done");
    EXPECT_FALSE(player.Sees("Ready"));

    player.WaitFor("Answered");
    player.Tap("Answered");
    EXPECT_EQ(actions, 1);
    EXPECT_FALSE(player.Sees("Answered"));
}

TEST_F(ToastJourney, ToastsWaitUntilAGameHasGone) {
    const Handle<SceneNode> game = SceneNode::Create("Game");
    // Toasts are held for as long as this node exists. The one sent meanwhile is kept, and appears
    // once the node is destroyed.
    PelloryToastConsumer::Instance().WaitFor(*game);
    Toasts().ShowToastToPlayer(ToastType::Generic, "Later");
    EXPECT_THAT(WatchToasts(), IsEmpty());
    game->DestroyImmediately();
    EXPECT_THAT(WatchToasts(), ElementsAre("Later"));
}

TEST_F(ToastJourney, AToastThatCouldNotBeShownHoldsBackNoOther) {
    // Without an interface there is nothing to show the first toast in. It is given up, and the
    // second, of another type, appears in the new interface.
    ViewManager::Instance().Node().Root().DestroyImmediately();
    Toasts().ShowToastToPlayer(ToastType::Generic, "Lost");
    Assets::Instantiate("Common/Interface");
    Toasts().ShowToastToPlayer(ToastType::MarchError, "Shown");
    EXPECT_THAT(WatchToasts(), ElementsAre("Shown"));
}

} // namespace
} // namespace Pellory
