/*
 * Runs animators, particle systems and path movers frame by frame and checks the poses, particle
 * counts and positions that result. Each fixture writes its nodes as XML, instantiates them and
 * keeps handles to the components, and the tests then alternate between changing a component and
 * running frames. The expected numbers take sixty frames to a second, so a change of the frame
 * length in the data fixture would shift nearly all of them.
 */
#include "engine/animation/animator.h"
#include "engine/animation/state_behaviour.h"
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/navigation/path_finder.h"
#include "engine/navigation/path_mover.h"
#include "engine/particles/interface_particles.h"
#include "engine/particles/particle_renderer.h"
#include "engine/particles/particle_system.h"
#include "tests/engine/data_fixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Journals what the animator tells it. The fixture binds it to the Hop state, so entering Walk or
// Open leaves no "enter" behind, while events of all states reach Hear.
struct StateSpy : StateBehaviour {
    void OnStateEnter(Animator&) override { journal.push_back("enter"); }
    void Hear(const std::string& text, int number) { journal.push_back(text + std::to_string(number)); }

    std::vector<std::string> journal;
};

class AnimatorTest : public DataTest {
protected:
    AnimatorTest() {
        // The XML refers to the type and its method by name, so both are registered before the
        // view is instantiated.
        TypeRegistry::Instance().Add<StateSpy>().Method("Hear", &StateSpy::Hear);
        // Idle stands first and is where the animator starts. Open has no condition, so the tests
        // reach it through Play. A track's "by" is an offset from the resting pose: Hop lifts the
        // body from 1 to 5.
        WriteData("views/hopper.xml", R"(<Node>
          <Animator>
            <parameters><Parameter name="Walk"/><Parameter name="Hop" type="trigger"/></parameters>
            <states>
              <State name="Idle" on="!Walk" loop="true"/>
              <State name="Walk" on="Walk" length="0.5" loop="true">
                <events><Event time="0" method="Hear" text="step"/></events>
              </State>
              <State name="Hop" on="Hop" next="Idle">
                <tracks><Track node="@body" property="position" by="0 4 0"/></tracks>
                <events><Event time="1" method="Hear" text="land" number="3"/></events>
              </State>
              <State name="Open">
                <tracks><Track node="@body" property="scale" by="1"/></tracks>
                <events><Event time="0.5" method="Hear" text="creak"/></events>
              </State>
            </states>
          </Animator>
          <StateSpy state="Hop"/>
          <Node id="body" name="Body" position="0 1 0"/>
        </Node>)");
        const Handle<SceneNode> copy = Instantiate(*Assets::Get<SceneNode>("Hopper"));
        animator = copy->GetComponent<Animator>();
        spy = copy->GetComponent<StateSpy>();
        body = copy->Find("Body");
    }

    Handle<Animator> animator;
    Handle<StateSpy> spy;
    Handle<SceneNode> body;
};

// At speed 2, 15 frames cover half of the one-second state, so the body is at 1 + 4 / 2 = 3. The
// next 15 finish it: the event at the very end still fires before Idle takes over, and the body
// returns to exactly 1.
TEST_F(AnimatorTest, ATriggerPlaysItsStateOnceAtTheAnimatorsSpeed) {
    animator->SetSpeed(2);
    animator->SetTrigger("Hop");
    RunFrames(15);
    EXPECT_EQ(animator->StateName(), "Hop");
    // Entering the state used up the trigger; otherwise Hop would start again after Idle.
    EXPECT_FALSE(animator->GetBool("Hop"));
    EXPECT_NEAR(body->LocalPosition().y, 3, 1e-3f);
    RunFrames(15);
    EXPECT_EQ(animator->StateName(), "Idle");
    EXPECT_EQ(body->LocalPosition().y, 1);
    EXPECT_THAT(spy->journal, ElementsAre("enter", "land3"));
}

// 70 frames are about 1.17 seconds, so the half-second loop begins at 0, 0.5 and 1 and its event
// at time 0 fires three times. The event gives no number, hence the 0 in "step0".
TEST_F(AnimatorTest, ABoolHoldsItsLoopWhoseEventsFireOnEveryPass) {
    animator->SetBool("Walk", true);
    RunFrames(70);
    EXPECT_THAT(spy->journal, ElementsAre("step0", "step0", "step0"));
    animator->SetBool("Walk", false);
    RunFrames();
    EXPECT_EQ(animator->StateName(), "Idle");
}

// The second argument of Play is a share of the state's length, so 1 starts at the end, beyond the
// event at 0.5. Open neither loops nor names a next state and therefore keeps its scale of 1 + 1 =
// 2.
TEST_F(AnimatorTest, AStatePlayedAtItsEndHoldsItsPoseAndSkipsItsEvents) {
    animator->Play("Open", 1);
    RunFrames(5);
    EXPECT_EQ(body->LocalScale().x, 2);
    EXPECT_THAT(spy->journal, IsEmpty());
    // Enabling again restarts from the first state, and the pose is back at rest without a frame
    // in between.
    animator->SetEnabled(false);
    animator->SetEnabled(true);
    EXPECT_EQ(animator->StateName(), "Idle");
    EXPECT_EQ(body->LocalScale().x, 1);
}

// Both curves hold their full offset from the start, so the fade alone moves the head from (0, 9,
// 0) to (2, 1, 0). About halfway through the one-second fade that gives x near 1 and y near 5. The
// tolerances allow for the one frame more than half a second.
TEST_F(AnimatorTest, AStateFadesInFromThePoseThatItFinds) {
    WriteData("views/nodder.xml", R"(<Node>
      <Animator>
        <parameters><Parameter name="Nod" type="trigger"/></parameters>
        <states>
          <State name="Up" length="1"><tracks><Track node="@head" by="0 8 0" curve="0 1"/></tracks></State>
          <State name="Nod" on="Nod" length="2" fade="1"><tracks><Track node="@head" by="2 0 0" curve="0 1"/></tracks></State>
        </states>
      </Animator>
      <Node id="head" name="Head" position="0 1 0"/>
    </Node>)");
    const Handle<SceneNode> nodder = Instantiate(*Assets::Get<SceneNode>("Nodder"));
    const Handle<SceneNode> head = nodder->Find("Head");
    RunFrames(2);
    nodder->GetComponent<Animator>()->SetTrigger("Nod");
    RunFrames(31);
    EXPECT_NEAR(head->LocalPosition().x, 1, 0.1f);
    EXPECT_NEAR(head->LocalPosition().y, 5, 0.3f);
    // 71 frames have passed since the trigger: the fade is over, but the two-second state is not,
    // so nothing of Up may remain.
    RunFrames(40);
    EXPECT_EQ(head->LocalPosition(), (Vector3{2, 1, 0}));
}

// The body is at scale 2 when it is copied. If the copy took that pose for its resting one, its
// own animations would add to the wrong scale.
TEST_F(AnimatorTest, ACloneRestsWhereItsOriginalDoes) {
    animator->Play("Open", 1);
    const Handle<SceneNode> copy = Instantiate(animator->Node());
    EXPECT_EQ(copy->Find("Body")->LocalScale().x, 1);
    EXPECT_EQ(body->LocalScale().x, 2);
}

// The layout puts the 20 wide item behind the 50 wide one, so its centre is at 50 + 10 = 60. Two
// tracks on the same property add up to (4, 8), giving (64, 8). Disabling the animator must return
// the item to the layout's place and not to the one it had before the layout ran.
TEST_F(AnimatorTest, TracksAddUpFromWhereALayoutPutTheirNode) {
    WriteData("views/row.xml", R"(<Node><HorizontalLayoutGroup/><RectTransform size="200"/>
        <Node><LayoutElement preferredWidth="50"/></Node>
        <Node name="Item"><LayoutElement preferredWidth="20"/>
          <Animator><states><State name="Bob"><tracks>
            <Track node="@self" property="position" by="0 8 0"/>
            <Track node="@self" property="position" by="4 0 0"/>
          </tracks></State></states></Animator>
        </Node></Node>)");
    const Handle<SceneNode> item = Assets::Instantiate("Row")->Find("Item");
    RunSeconds(2);
    EXPECT_EQ(item->GetComponent<RectTransform>()->AnchoredPosition(), Vector2(64, 8));
    item->GetComponent<Animator>()->SetEnabled(false);
    EXPECT_EQ(item->GetComponent<RectTransform>()->AnchoredPosition(), Vector2(60, 0));
}

class ParticleTest : public DataTest {
protected:
    ParticleTest() {
        // Nothing plays by itself, so each test controls the time. With no speed and no variation,
        // particles stay in place and live exactly their lifetime, which makes counts and corners
        // predictable.
        WriteData("views/sparks.xml", R"(<Node>
          <InterfaceParticles/>
          <ParticleSystem playOnEnable="false" rate="10" burst="5" lifetime="2" variation="0" speed="0" size="8"/>
          <Node name="Embers" position="30 0 0">
            <ParticleSystem playOnEnable="false" rate="0" burst="1" lifetime="9" speed="0" size="2"/>
          </Node>
        </Node>)");
        sparks = Assets::Instantiate("Sparks")->GetComponent<ParticleSystem>();
        embers = sparks->Node().Find("Embers")->GetComponent<ParticleSystem>();
    }

    Handle<ParticleSystem> sparks;
    Handle<ParticleSystem> embers;
};

// Half a second gives the burst of 5 and 5 more at 10 a second. The pause outlasts the two-second
// lifetime, yet nothing ages. A second later the count is 15 and not 20, because emission ended
// after one second. At about 3.1 seconds the last spark is dead, and the ember, which lives for 9,
// keeps the whole alive until the node is deactivated.
TEST_F(ParticleTest, EmitsForItsDurationAndLivesUntilItsLastParticleDies) {
    sparks->Play();
    RunFrames(30);
    sparks->Pause();
    RunFrames(200);
    EXPECT_EQ(sparks->ParticleCount(), 10);
    sparks->Play();
    RunFrames(60);
    EXPECT_EQ(sparks->ParticleCount(), 15);
    RunFrames(95);
    EXPECT_FALSE(sparks->IsPlaying());
    EXPECT_TRUE(sparks->IsAlive(true));
    sparks->Node().SetActive(false);
    EXPECT_FALSE(sparks->IsAlive(true));
}

// Bursts fall at 0, 1 and so on up to 7 seconds, which makes 8 of 5 particles, whether a step
// spans most of a loop or a hundredth of it. The long lifetime keeps every particle, so the count
// tells the number of bursts.
TEST_F(ParticleTest, ALoopBurstsAsOftenAtAnyFrameRate) {
    for (const float step : {0.7f, 0.25f, 0.01f}) {
        sparks->Clear();
        sparks->loop = true;
        sparks->rate = 0;
        sparks->lifetime = 100;
        sparks->Simulate(0, false);
        for (int i = 0; i < std::lround(7 / step); ++i)
            sparks->Simulate(step, false, false, false);
        EXPECT_EQ(sparks->ParticleCount(), 8 * 5) << step;
    }
}

TEST_F(ParticleTest, ADisabledSystemEmitsNothing) {
    sparks->SetEnabled(false);
    sparks->Emit(3);
    EXPECT_EQ(sparks->ParticleCount(), 0);
}

// 0.6 seconds give the burst of 5 and 6 more. The 30 frames after it add nothing, as the system is
// left paused, and the false argument leaves the embers out.
TEST_F(ParticleTest, SimulatingSkipsAheadAndPauses) {
    sparks->Simulate(0.6f, false);
    RunFrames(30);
    EXPECT_EQ(sparks->ParticleCount(), 11);
    EXPECT_FALSE(sparks->IsPlaying());
    EXPECT_FALSE(embers->IsAlive());
}

// With gravity 10 a particle falls the one unit to the floor within 0.45 seconds, so 60 frames
// suffice. It must report the floor once, not on each frame after it landed.
TEST_F(ParticleTest, AFallingParticleReportsTheFloor) {
    embers->floor = SceneNode::Create("Floor");
    embers->floor->SetPosition({0, -1, 0});
    embers->gravity = 10;
    embers->sendsCollisions = true;
    std::vector<std::string> hits;
    embers->onCollision.Add([&](Handle<SceneNode> hit) { hits.push_back(hit->Name()); });
    embers->Emit(1);
    RunFrames(60);
    EXPECT_THAT(hits, ElementsAre("Floor"));
}

// The graphic sits on the sparks but also draws the embers below them. An ember of size 2 at (30,
// 0, 0) has its upper right corner one unit along each axis, at (31, 1, 0). Clearing the sparks
// clears the embers as well.
TEST_F(ParticleTest, TheInterfaceMeshFollowsTheParticlesBeneathIt) {
    const Handle<InterfaceParticles> graphic = sparks->GetComponent<InterfaceParticles>();
    embers->Emit(1);
    RunFrames();
    ASSERT_EQ(graphic->Mesh().VertexCount(), 4);
    EXPECT_EQ(graphic->Mesh().Vertices()[2].position, (Vector3{31, 1, 0}));
    sparks->Clear();
    RunFrames();
    EXPECT_EQ(graphic->Mesh().VertexCount(), 0);
}

// The camera looks straight down, so its right is +x and its up is +z, and the corner of a size 2
// particle lies at (1, 0, 1) from the centre. The mesh is in the node's own space: the node's turn
// about y must cancel out once the corner is transformed to the world.
TEST_F(ParticleTest, InTheWorldEachParticleFacesTheCamera) {
    const Handle<Camera> camera = SceneNode::Create("Camera")->AddComponent<Camera>();
    camera->Node().SetEulerAngles({90, 0, 0});
    embers->Node().SetEulerAngles({0, 90, 0});
    embers->Emit(1);
    MeshBuilder mesh;
    embers->Node().AddComponent<ParticleRenderer>()->FillMesh(mesh, *camera);
    ASSERT_EQ(mesh.VertexCount(), 4);
    const Vector3 corner = embers->Node().TransformPoint(mesh.Vertices()[2].position) - embers->Node().Position();
    EXPECT_LT(Vector3::Distance(corner, {1, 0, 1}), 1e-3f);
}

using NavigationTest = DataTest;

// The callback must not run inside FindPath, and the second request replaces the first, so one
// length arrives: that of (3, 0, 4), which is 5.
TEST_F(NavigationTest, OnlyTheLatestRequestIsAnsweredAndNeverAtOnce) {
    const Handle<PathFinder> finder = SceneNode::Create("Agent")->AddComponent<PathFinder>();
    std::vector<float> lengths;
    const auto note = [&](const FoundPath& path) { lengths.push_back(path.Length()); };
    finder->FindPath({}, {1, 0, 0}, note);
    finder->FindPath({}, {3, 0, 4}, note);
    EXPECT_THAT(lengths, IsEmpty());
    RunFrames(2);
    EXPECT_THAT(lengths, ElementsAre(5));
}

TEST_F(NavigationTest, TheMoverWalksAtItsSpeedFacingTheWayAndStopsOnItsDestination) {
    const Handle<PathMover> mover = SceneNode::Create("Agent")->AddComponent<PathMover>();
    EXPECT_FALSE(mover->HasReachedDestination());
    mover->SetDestination({10, 0, 0});
    RunFrames(60);
    mover->isStopped = true;
    RunFrames(60);
    EXPECT_NEAR(mover->Node().Position().x, 3, 1e-3f);
    EXPECT_NEAR(mover->Node().Forward().x, 1, 1e-3f);

    mover->isStopped = false;
    mover->Teleport({9.92f, 0, 0});
    RunFrames(5);
    EXPECT_TRUE(mover->HasReachedDestination());
    EXPECT_EQ(mover->Node().Position().x, 10);
}

TEST_F(NavigationTest, AFootwayLeadsRoundWhatStraightLinesWouldCross) {
    // The footway is two flights of stairs: the first leads to the left, and the second back to the right.
    WriteData("views/house.xml", R"(<Node>
      <Footway corners="0 0 0, -3 0 4, 0 0 8"/>
      <Node><PathFinder/><PathMover/></Node>
    </Node>)");
    const Handle<SceneNode> house = Assets::Instantiate("House");
    const Handle<PathMover> mover = house->GetComponentInChildren<PathMover>();
    FoundPath path;
    // Answers come in a later frame, so the frames must run before the path is read.
    const auto walk = [&](Vector3 from, Vector3 to) {
        mover->GetComponent<PathFinder>()->FindPath(from, to, [&](const FoundPath& found) { path = found; });
        RunFrames(2);
        return path.corners;
    };
    using Corners = std::vector<Vector3>;
    EXPECT_EQ(walk({5, 0, 0}, {2, 0, 0}), (Corners{{5, 0, 0}, {2, 0, 0}})) << "on one floor";
    EXPECT_EQ(walk({5, 0, 0}, {4, 0, 8}), (Corners{{5, 0, 0}, {0, 0, 0}, {-3, 0, 4}, {0, 0, 8}, {4, 0, 8}}));
    EXPECT_EQ(walk({4, 0, 8}, {5, 0, 0}), (Corners{{4, 0, 8}, {0, 0, 8}, {-3, 0, 4}, {0, 0, 0}, {5, 0, 0}}));

    // The path is still the last one walked, from (4, 0, 8). Six units along it are 4 to the
    // footway and 2 of the 5 long flight, which leads to (0, 0, 8) + 2 / 5 * (-3, 0, -4).
    EXPECT_EQ(path.After(6).corners.front(), Vector3(-1.2f, 0, 6.4f));
    mover->Teleport(path.corners.front());
    mover->SetPath(path.corners);
    mover->maxSpeed = 9;
    // At speed 9 a second covers 4 + 5 units and ends at the turn of the stairs. The 10 units left
    // fit into the next 70 frames, which allow 10.5.
    RunFrames(60);
    EXPECT_NEAR(mover->Node().Position().x, -3, 0.1f);
    RunFrames(70);
    EXPECT_TRUE(mover->HasReachedDestination());
}

} // namespace
} // namespace Engine
