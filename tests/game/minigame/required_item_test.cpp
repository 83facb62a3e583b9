/*
 * Drives a required-item slot, built from a small XML view, through its controller and reads how
 * full its ring is, from ordinary collecting through bonus mode to its end.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/image.h"
#include "game/minigame/ui/streamer/required_item_controller.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

class RequiredItemTest : public GameTest {};

TEST_F(RequiredItemTest, TheRingStaysFullDuringABonusAndIsEmptyAfterwards) {
    WriteData("views/test_slot.xml", R"(<Node layer="UI"><Canvas/><CanvasScaler/><StreamSlot/></Node>)");
    const Handle<SceneNode> canvas = Assets::Instantiate("TestSlot");
    RequiredItemController& slot = *canvas->GetComponentInChildren<RequiredItemController>(Inactive::Include);
    const Ref<Streamer::RequiredItem> required = New<Streamer::RequiredItem>();
    required->count = 4;
    slot.Setup(required);
    // Half a second lets the ring settle before its fill is read.
    const auto ring = [&] {
        RunSeconds(0.5);
        return slot.Node().Find("Ring")->GetComponentInChildren<Image>()->FillAmount();
    };
    const auto collect = [&](int count) {
        for (int i = 0; i < count; ++i)
            slot.CollectBase();
        return ring();
    };
    EXPECT_EQ(collect(3), 0.75F);
    EXPECT_EQ(collect(1), 1);
    slot.SetBonusModeEnabled(true);
    EXPECT_EQ(collect(3), 1);
    // The three items collected during the bonus do not count afterwards, so the ring reads 0, not
    // 0.75.
    slot.SetBonusModeEnabled(false);
    EXPECT_EQ(ring(), 0);
}

} // namespace
} // namespace Pellory
