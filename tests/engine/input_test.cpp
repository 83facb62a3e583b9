/*
 * Feeds presses, moves, keys and a composition into the static `Input` and checks what it reports
 * afterwards. The phases of a pointer advance with the frames, so the tests feed first, then run
 * frames and then read.
 */
#include "engine/input/input.h"
#include "tests/engine/engine_fixture.h"

namespace Engine {
namespace {

using InputTest = EngineTest;
using enum PointerPhase;

TEST_F(InputTest, AGestureWithinOneFrameLosesNoStep) {
    Input::FeedPress({1, 1}, 7);
    Input::FeedMove({2, 1}, 7);
    Input::FeedMove({5, 1}, 7);
    Input::FeedRelease({5, 1}, 7);

    std::vector<std::pair<PointerPhase, float>> phasesAndMovements;
    for (int frame = 0; frame < 5; ++frame) {
        RunFrames();
        for (const Pointer& pointer : Input::Pointers())
            phasesAndMovements.emplace_back(pointer.phase, pointer.delta.x);
    }
    // The moves from 1 to 2 and from 2 to 5 merge into one of 4, while the press and the release
    // keep a frame each. The last two of the five frames report no pointer.
    EXPECT_EQ(phasesAndMovements, (decltype(phasesAndMovements){{Began, 0}, {Moved, 4}, {Ended, 0}}));
}

TEST_F(InputTest, TheMouseHoversAfterACancelAndKeysLastOneFrame) {
    Input::FeedPress({1, 1});
    RunFrames(2);
    EXPECT_EQ(Input::Pointers().at(0).phase, Stationary);

    Input::CancelPresses();
    Input::FeedKey(Key::Escape);
    Input::FeedComposition("ni");
    RunFrames();
    EXPECT_EQ(Input::Pointers().at(0).phase, Cancelled);
    EXPECT_TRUE(Input::WasPressed(Key::Escape));

    Input::FeedRelease({1, 1});
    RunFrames();
    EXPECT_EQ(Input::Pointers().at(0).phase, Hovering);
    EXPECT_FALSE(Input::WasPressed(Key::Escape));
    EXPECT_EQ(Input::Composition(), "ni");
}

} // namespace
} // namespace Engine
