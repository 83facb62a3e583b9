/*
 * Tests the characters that walk about the home, first one agent alone and then a home run by
 * HomeAgentManager. A task gives an agent its start, target and times; the agent derives the speed
 * of its PathMover from them and reports its arrival through a callback. The manager keeps up to
 * three heroes walking between spots, lets pairs meet and replaces those who leave. The tests move
 * time on with RunFrames and RunSeconds, so their waits are simulated time.
 */
#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/navigation/path_finder.h"
#include "engine/navigation/path_mover.h"
#include "game/core/stores/time_sync_store.h"
#include "game/home/scene/agents/home_agent_manager.h"
#include "tests/game/harness/answers.h"
#include "tests/game/heroes/hero_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

// Holds one agent with its finder and mover. The mover is kept so that tests can read the speed
// the agent chose, or set it to 0 to hold the agent back.
class CharacterAgentTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        const Handle<SceneNode> node = SceneNode::Create("Walker");
        node->AddComponent<PathFinder>();
        mover = node->AddComponent<PathMover>();
        agent = node->AddComponent<CharacterAgent>();
    }

    void TearDown() override {
        agent->TearDown();
        GameTest::TearDown();
    }

    static DateTime In(double seconds) {
        return TimeSyncStore::Instance().CurrentServerTime() + TimeSpan::FromSeconds(seconds);
    }

    /// Returns a task to walk this far from the origin along the x axis. `arrivesIn` is in seconds.
    Ref<CharacterAgentTask> Walk(float distance, std::optional<double> arrivesIn) {
        // Without `arrivesIn` the task has no time to keep. Each arrival adds to `arrivals`, which
        // is how the tests tell one arrival from two.
        const auto task = New<CharacterAgentTask>();
        task->sourcePosition = Vector3();
        task->targetPosition = {distance, 0, 0};
        task->targetArrivalTime = arrivesIn ? std::optional(In(*arrivesIn)) : std::nullopt;
        task->maxTravelDurationSeconds = 10;
        task->onArrival = [this] { ++arrivals; };
        return task;
    }

    // Tears down first, so that one agent can take several tasks in a row. The two frames let the
    // walk begin before anything is measured.
    void Start(const Ref<CharacterAgentTask>& task) {
        agent->TearDown();
        agent->Setup("Heroes/Otto/Character", task);
        RunFrames(2);
    }

    float X() const { return agent->Node().Position().x; }

    Handle<CharacterAgent> agent;
    Handle<PathMover> mover;
    int arrivals = 0;
};

TEST_F(CharacterAgentTest, PacesItselfToBeOnTimeAndJoinsAWalkUnderWay) {
    struct Case {
        float distance;
        std::optional<double> arrivesIn;
        double departedAgo;
        float start;
        float speed;
    };
    // The speed is the remaining distance over the remaining time, plus a tenth: 30 / 10 * 1.1 =
    // 3.3. With no arrival time it is 3. A walk of 100 that left 30 seconds ago and has 70 to go
    // is joined at 30, but one that left only 10 seconds ago still starts at 0, not at 9.
    for (const Case& walk : {Case{30, 10, 0, 0, 3.3f}, Case{6, 10, 0, 0, 0.66f}, Case{6, {}, 0, 0, 3},
                             Case{100, 70, 30, 30, 1.1f}, Case{90, 90, 10, 0, 1.1f}}) {
        const auto task = Walk(walk.distance, walk.arrivesIn);
        task->sourceDepartureTime = In(-walk.departedAgo);
        Start(task);
        EXPECT_NEAR(X(), walk.start, 0.2);
        EXPECT_NEAR(mover->maxSpeed, walk.speed, 0.02);
    }
    // Walks that are torn down midway don't count as arrivals.
    EXPECT_EQ(arrivals, 0);
}

TEST_F(CharacterAgentTest, ArrivesOnceForEachTargetHoweverLate) {
    const auto task = Walk(3, 2);
    Start(task);
    agent->UpdateTask(New<CharacterAgentTask>(*task));
    EXPECT_TRUE(agent->IsMoving());
    // With no speed the agent can't get there by itself. It is still short of the target 0.3
    // seconds after the due time of 2, and by 0.6 seconds it has been put there.
    mover->maxSpeed = 0;
    RunSeconds(2.3);
    EXPECT_EQ(arrivals, 0);
    RunSeconds(0.3);
    EXPECT_EQ(std::pair(X(), arrivals), std::pair(3.0f, 1));

    agent->UpdateTask(Walk(50, 20));
    // A tenth of a second is too short for this walk, so the agent is at its target as soon as the
    // call returns, before a frame has run.
    agent->UpdateTask(Walk(8, 0.1));
    EXPECT_EQ(std::pair(X(), arrivals), std::pair(8.0f, 2));
    RunSeconds(1);
    EXPECT_EQ(arrivals, 2) << "the path of the task between must not start another walk";
}

TEST_F(CharacterAgentTest, WalksOnFromWhereADialogHeldIt) {
    // The walk has no arrival time, so the minute of standing still must not make it late and move
    // it to its target. The rest, about 6 at a speed of 3, fits into the last five seconds.
    Start(Walk(9, {}));
    RunSeconds(1);
    const float heldAt = X();
    agent->Node().SetStill(true);
    RunSeconds(60);
    agent->Node().SetStill(false);
    RunFrames(2);
    EXPECT_NEAR(X(), heldAt, 0.2);
    RunSeconds(5);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(CharacterAgentTest, KeepsOnlyTheModelThatIsWantedOrItsFallback) {
    // This model is given up before a frame has run and must not turn up later. The next one can't
    // be loaded, so the single child and the single callback belong to the fallback.
    agent->Setup("Heroes/Mabel/Character", Walk(3, 2));
    agent->TearDown();
    int ready = 0;
    agent->onCharacterInitialized = [&](CharacterAgent&) { ++ready; };
    agent->Setup("Heroes/Nobody/Character", Walk(3, 2));
    RunFrames(6);
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(agent->Node().ChildCount(), 1);
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Cannot load character with address Heroes/Nobody")));
}

class HomeAgentsTest : public HeroTest {
protected:
    void SetUp() override {
        // In the first home a meeting is certain whenever one is possible. The second leaves it to
        // chance and adds a spot that is also an exit, so heroes go out and come back.
        WriteData("views/meeting_place.xml", Home(R"(appointmentChance="1")", ""));
        WriteData("views/busy_home.xml", Home(R"(appointmentChance="0.6" appointmentDuration="1 2")",
                                              R"(<Spot slotId="4" positions="0 0 2" isExitLocation="true"
                                                       delayBeforeEnteringBack="1 2"/>)"));
        HeroTest::SetUp();
    }

    void TearDown() override {
        manager->Node().Destroy();
        RunFrames();
        HeroTest::TearDown();
    }

    static std::string Home(const std::string& settings, const std::string& moreSpots) {
        // The prefab lies under an inactive node, so that it doesn't walk about itself. The spots
        // are far enough apart in x to tell who stands where.
        return Format(R"(
            <Node>
              <HomeAgentManager spawnTransform="@self" homeAgentPrefab="@template">
                <slotLocationConfig delayBeforeNextTravel="0.5 1" {0}>
                  <appointmentAnimationEntries><Entry type="Dance"/></appointmentAnimationEntries>
                  <entranceLocation slotId="0" positions="0 0 -4, 1 0 -4"/>
                  <slotLocations>
                    <Spot slotId="1" positions="-3 0 0, -2 0 0, -2 0 1"/>
                    <Spot slotId="2" positions="2 0 0, 3 0 0, 3 0 1"/>
                    <Spot slotId="3" positions="0 0 -2, 1 0 -2"/>{1}
                  </slotLocations>
                </slotLocationConfig>
              </HomeAgentManager>
              <Node active="false"><Node id="template"><PathFinder/><PathMover/><InteriorCharacterAgent/></Node></Node>
            </Node>)",
                      settings, moreSpots);
    }

    void Open(std::string_view address, int heroes) {
        for (int hero = 1; hero <= heroes; ++hero) {
            Receive(Answers::Land(10 + hero));
            Receive(Having(hero));
        }
        manager = Assets::Instantiate(address)->GetComponent<HomeAgentManager>();
        manager->StartObserving();
    }

    // Checks before each step of 0.1 seconds and once more at the end, so it stops as soon as the
    // condition holds. The time it runs is gone for the checks that follow.
    bool Within(double seconds, const std::function<bool()>& condition) {
        for (; seconds > 0 && !condition(); seconds -= 0.1)
            RunSeconds(0.1);
        return condition();
    }

    HomeAgentTracker& Tracker(int hero) const { return *manager->Agents().At(hero); }
    bool IsDancing(int hero) const {
        // The animator may be missing while the model loads, which counts as not dancing.
        const auto animator = Tracker(hero).Agent().GetComponentInChildren<Animator>();
        return animator && animator->StateName() == "Dance";
    }
    void SendOut(int hero) { Receive(Having(hero, {{"location_type", 220}, {"location_id", 9}})); }

    // A fixed seed makes the random choices repeat from run to run.
    ScopedRandom random{7};
    Handle<HomeAgentManager> manager;
};

TEST_F(HomeAgentsTest, ThreeWalkAtOnceAndOneWhoLeavesMakesRoom) {
    Open("MeetingPlace", 4);
    EXPECT_THAT(manager->Agents().Keys(), ElementsAre(mabel, otto, juniper));
    HashSet<int> sides;
    for (const auto& [hero, tracker] : manager->Agents()) {
        const float x = tracker->Agent().Node().Position().x;
        sides.Add(x < -1 ? -1 : x > 1 ? 1 : 0);
    }
    EXPECT_EQ(sides.Count(), 3) << "each starts at a spot of its own";

    // This handle outlives the tracker. It shows that the hero left by the entrance, at z = -4,
    // and that the agent was destroyed soon after.
    const Handle<InteriorCharacterAgent> leaver = &Tracker(otto).Agent();
    SendOut(otto);
    ASSERT_TRUE(Within(5, [&] { return !manager->Agents().Contains(otto); }));
    EXPECT_NEAR(leaver->Node().Position().z, -4, 0.02);
    EXPECT_THAT(manager->Agents().Keys(), UnorderedElementsAre(mabel, juniper, wren));
    RunSeconds(1.2);
    EXPECT_FALSE(leaver);

    Receive(Having(mabel, {{"post_id", nullptr}}));
    EXPECT_TRUE(Within(5, [&] { return !manager->Agents().Contains(mabel); }));
}

TEST_F(HomeAgentsTest, AMeetingEndsAfterItsTimeOrWhenAPartnerIsSentAway) {
    Open("MeetingPlace", 2);
    ASSERT_TRUE(Within(20, [&] { return IsDancing(mabel) && IsDancing(otto); }));
    // The meeting must last at least these 9 seconds and then end within 6.5 more.
    RunSeconds(9);
    const SceneNode& mabelsNode = Tracker(mabel).Agent().Node();
    const Vector3 toOtto = (Tracker(otto).Agent().Node().Position() - mabelsNode.Position()).Normalized();
    EXPECT_LT(Vector3::Distance(mabelsNode.Rotation() * Vector3::Forward(), toOtto), 0.01f);
    EXPECT_TRUE(IsDancing(mabel));
    EXPECT_TRUE(Within(6.5, [&] { return !IsDancing(mabel) && !IsDancing(otto); }));

    const auto waitsFor = [&](int hero, int other) {
        return Tracker(hero).HasAppointment() && Tracker(hero).HasArrived() && !Tracker(other).HasArrived();
    };
    ASSERT_TRUE(Within(60, [&] { return waitsFor(mabel, otto) || waitsFor(otto, mabel); }));
    // Either of the two may come first, so the roles are settled here. The one who waits must walk
    // on instead of standing there for a partner who was sent away.
    const auto [waitingHero, lateHero] = waitsFor(mabel, otto) ? std::pair(mabel, otto) : std::pair(otto, mabel);
    SendOut(lateHero);
    EXPECT_TRUE(Within(2, [&] { return Tracker(waitingHero).Agent().IsMoving(); }));
    EXPECT_TRUE(Within(5, [&] { return !manager->Agents().Contains(lateHero); }));
}

TEST_F(HomeAgentsTest, NobodyIsEverStuckAndAllGetTheirTurn) {
    Open("BusyHome", 4);
    Dictionary<int, int> stepsStanding;
    for (int step = 0; step < 600; ++step) {
        RunSeconds(0.2);
        ASSERT_LE(manager->Agents().Count(), 3);
        for (const auto& [hero, tracker] : manager->Agents()) {
            int& steps = stepsStanding[hero];
            // Walking sets the count back to 0, and 50 steps of 0.2 seconds make ten seconds.
            // Entries stay when a hero leaves, so a final count of 4 means that all four had a
            // turn although at most three walk at once.
            steps = tracker->Agent().IsMoving() ? 0 : steps + 1;
            ASSERT_LT(steps, 50) << "hero " << hero << " has stood for ten seconds";
        }
    }
    EXPECT_EQ(stepsStanding.Count(), 4);
}

} // namespace
} // namespace Pellory
