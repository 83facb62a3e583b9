/*
 * Checks the actors shown in conversations: which animation state they are in, how strongly the
 * face shows each expression, and what they log for a number or name they cannot play. Two tests
 * go by the picture instead. They place many actors in a grid, let them move for a moment, save a
 * screenshot and count how many look different from the others of the same hero. Actors are loaded
 * from the real hero assets, so those assets are tested as well.
 */
#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/render/screen.h"
#include "engine/window/screenshot.h"
#include "game/boot/game_registration.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/closeup_face.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class CloseupActorTest : public EngineTest {
protected:
    CloseupActorTest() { RegisterGameTypes(TypeRegistry::Instance()); }

    static Ref<ConversationCloseupActor> CreateActor(const std::string& hero, Vector3 position = {}) {
        const Handle<SceneNode> node = Assets::Instantiate("Heroes/" + hero + "/Closeup");
        node->SetPosition(position);
        return node->GetComponent<ConversationCloseupActor>().Lock();
    }

    static const Animator& AnimatorOf(const Component& actor) { return *actor.GetComponent<Animator>(); }

    // The number of an expression is also the index of its blend shape.
    static float WeightOf(const Component& actor, ActorExpressionType type) {
        return actor.GetComponentInChildren<CloseupFace>()->BlendShapeWeight(static_cast<int>(type));
    }

    /// Saves a picture of `count` actors, each of whom gets an animation or an expression from `prepareActor`. Returns
    /// how many of them look different from all earlier actors of the same hero.
    int CaptureActors(const std::string& name, int count, int columns,
                      const std::function<void(ConversationCloseupActor&, int)>& prepareActor) {
        // A cell of 220 by 264 pixels is 5.5 by 6.6 units at this scale.
        constexpr float pixelsPerUnit = 40;
        constexpr Vector2Int cell{220, 264};
        constexpr float width = cell.x / pixelsPerUnit;
        constexpr float height = cell.y / pixelsPerUnit;
        constexpr float floor = 0.3f;
        const std::string heroes[] = {"Mabel", "Otto", "Juniper", "Wren"};
        // `count` has to be a multiple of `columns`. Otherwise the division drops the last row,
        // and its actors are outside the picture.
        const int rows = count / columns;
        Screen::SetSize({columns * cell.x, rows * cell.y});
        const auto camera = SceneNode::Create("Camera")->AddComponent<Camera>();
        // Puts the world origin at the top left corner of the picture. The orthographic size is
        // half the visible height, so each row gets exactly 6.6 units.
        camera->Node().SetPosition({columns * width / 2, -rows * height / 2, -10});
        camera->SetOrthographic(true);
        camera->SetOrthographicSize(rows * height / 2);
        camera->SetBackgroundColor(*Color::TryParse("#BFE6FF"));
        for (int i = 0; i < count; ++i) {
            // The integer division gives the row. With 4 columns, actor 5 is in column 1 of row 1,
            // at x = 1.5 * 5.5 = 8.25 and y = -2 * 6.6 + 0.3 = -12.9, a little above the lower
            // edge of its cell.
            const Vector3 place{(i % columns + 0.5f) * width, -(i / columns + 1) * height + floor, 0};
            // The actor has not seen a frame yet, so it must keep an animation or expression that
            // is set this early.
            prepareActor(*CreateActor(heroes[i % 4], place), i);
        }
        // Long enough for the expressions, which blend in 0.2 s, and for an animation to leave its
        // first pose.
        RunSeconds(0.6);
        const std::filesystem::path folder =
            std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
        std::filesystem::create_directories(folder);
        Screenshot::Save(folder / (name + ".png"));

        const Bitmap picture = Screenshot::Capture();
        const auto placeOf = [&](int i) { return Vector2Int{i % columns * cell.x, i / columns * cell.y}; };
        int distinctLooks = count;
        for (int i = 0; i < count; ++i) {
            // Heroes repeat every 4 places, so steps of 4 stay with the same hero. Actor 9 is
            // compared with 1 and 5. The break makes sure that an actor is subtracted once,
            // however many others it resembles.
            for (int earlier = i % 4; earlier < i; earlier += 4) {
                if (!LookDifferent(picture, cell, placeOf(earlier), placeOf(i))) {
                    --distinctLooks;
                    break;
                }
            }
        }
        return distinctLooks;
    }

    /// Whether two cells of the picture clearly differ in at least 20 pixels. Rounding errors change fewer pixels.
    static bool LookDifferent(const Bitmap& picture, Vector2Int size, Vector2Int first, Vector2Int second) {
        int differences = 0;
        // Runs through the cell row by row and stops at the 20th difference. The count grows by at
        // most 1 per pixel, so it is exactly 20 if the cells differ enough.
        for (int i = 0; i < size.x * size.y && differences < 20; ++i) {
            const auto green = [&](Vector2Int corner) {
                return picture.At(corner.x + i % size.x, corner.y + i / size.x).g;
            };
            differences += std::abs(green(first) - green(second)) > 40;
        }
        return differences == 20;
    }
};

TEST_F(CloseupActorTest, PlaysWhatItsSettingsNumber) {
    const auto actor = CreateActor("Mabel");
    RunFrames(2);
    // Turned away on purpose, as starting an animation has to bring the actor back to the front.
    actor->Node().SetLocalEulerAngles({0, 40, 0});
    actor->SetAnimation(static_cast<int>(ActorAnimationType::Wave));
    RunSeconds(0.5);
    EXPECT_EQ(AnimatorOf(*actor).StateName(), "Wave");
    EXPECT_NEAR(actor->Node().LocalEulerAngles().y, 0, 1e-3f);
    // The pause lasts longer than the wave, which ends within the 2 s after it. So the state stays
    // only if the animation really stands still.
    actor->SetPaused(true);
    RunSeconds(5);
    EXPECT_EQ(AnimatorOf(*actor).StateName(), "Wave");
    actor->SetPaused(false);
    RunSeconds(2);
    EXPECT_EQ(AnimatorOf(*actor).StateName(), "Idle");
}

TEST_F(CloseupActorTest, BlendsEachExpressionFromWhereItIs) {
    const auto actor = CreateActor("Otto");
    RunFrames();
    // Without a duration, the blend takes longer than the 0.5 s below. Smirk is given 0.1 s and
    // arrives in the meantime, so each expression keeps its own pace.
    actor->SetExpression(static_cast<int>(ActorExpressionType::Happy), 100);
    actor->SetExpression(static_cast<int>(ActorExpressionType::Smirk), 40, 0.1f);
    RunSeconds(0.5);
    const float halfway = WeightOf(*actor, ActorExpressionType::Happy);
    EXPECT_GT(halfway, 40);
    EXPECT_LT(halfway, 90);
    EXPECT_EQ(WeightOf(*actor, ActorExpressionType::Smirk), 40);
    actor->SetExpression(static_cast<int>(ActorExpressionType::Happy), 0, 1);
    RunFrames();
    // One frame into the new blend, the weight is still close to where the old one was
    // interrupted. A blend that began at 100 or 0 would fail here.
    EXPECT_NEAR(WeightOf(*actor, ActorExpressionType::Happy), halfway, 5);
    RunSeconds(1);
    EXPECT_EQ(WeightOf(*actor, ActorExpressionType::Happy), 0);
}

TEST_F(CloseupActorTest, SaysWhatItCannotPlay) {
    const auto actor = CreateActor("Wren");
    RunFrames();
    LogCapture log;
    actor->SetAnimation(8);
    actor->SetExpression(-1, 100);
    EXPECT_THAT(log.TakeWarnings(),
                ElementsAre(HasSubstr("Unrecognized animation type: 8. Valid types are [0, 7]!"),
                            HasSubstr("Unrecognized expression type: -1. Valid types are [0, 8]!")));
    // These settings name a single expression, which the face does not have, and no animation.
    // Both calls below therefore log an error. The number in the second message is the smallest
    // 32-bit int, which stands there for a shape that was not found.
    const auto settings = New<ActorContentSettings>();
    settings->expressions = {"grin"};
    actor->Initialize(settings);
    actor->SetDefaultAnimation();
    actor->SetExpression(0, 100);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Cannot play animation because"),
                                              HasSubstr("does not have a blend shape with index -2147483648:grin")));
}

/// Each row of the picture shows one animation.
TEST_F(CloseupActorTest, EachAnimationLooksDifferent) {
    // 32 actors in 4 columns make 8 rows, so place / 4 runs through the animations 0 to 7 and each
    // row holds all four heroes.
    const int distinctLooks = CaptureActors(
        "closeup_animations", 32, 4, [](ConversationCloseupActor& actor, int place) { actor.SetAnimation(place / 4); });
    EXPECT_EQ(distinctLooks, 32);
}

/// Each row of the picture shows one expression of all heroes. In the right half, the heroes also close their eyes.
TEST_F(CloseupActorTest, EachExpressionLooksDifferentAndAlsoCanBlink) {
    // 72 actors in 8 columns make 9 rows, one for each expression from 0 to 8. Heroes repeat every
    // 4 places, so both halves of a row show the same four.
    const int distinctLooks =
        CaptureActors("closeup_expressions", 72, 8, [](ConversationCloseupActor& actor, int place) {
            if (place % 8 >= 4)
                actor.SetExpression(static_cast<int>(ActorExpressionType::Blink), 100, 0.2f);
            actor.SetExpression(place / 8, 100, 0.2f);
        });
    // In the row of the blink itself, the right half sets the same expression twice and looks like
    // the left half. That takes one look from each of the four heroes: 72 - 4 = 68.
    EXPECT_EQ(distinctLooks, 68) << "only a blink is the same with closed eyes";
}

} // namespace
} // namespace Pellory
