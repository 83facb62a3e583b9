/*
 * Checks when tutorial hints fire during a run. Triggers are added to the tutorial, Start connects
 * them to a fresh GameState, and events on that state together with passing time lead to the
 * callbacks recorded in fired.
 */
#include "game/minigame/model/tutorial.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using namespace Streamer;
using testing::ElementsAre;

class MiniGameTutorialTest : public GameTest {
protected:
    void Start() {
        state = New<GameState>();
        fired.clear();
        // The triggers added by these tests have a StoryType, which this callback relies on.
        tutorial->StartTracking(state, {tutorial.Get(), [this](const Ref<BaseTrigger>& trigger) {
                                            fired.push_back(*trigger->StoryType());
                                        }});
    }

    template <class T>
    Ref<T> Add() {
        const Ref<T> trigger = New<T>();
        tutorial->triggers.push_back(trigger);
        return trigger;
    }

    Ref<Tutorial> tutorial = New<Tutorial>();
    Ref<GameState> state;
    std::vector<TutorialStoryType> fired;
};

TEST_F(MiniGameTutorialTest, EachHintComesOnceForItsOwnSituation) {
    Add<InactivityTrigger>()->delay = 5;
    Add<FirstNegativeScoreTrigger>();
    Add<FirstBonusTrigger>()->delay = 1;
    const auto spawn = Add<FirstSpawnTrigger>();
    spawn->type = ItemCategoryType::SPECIAL;
    spawn->delay = 2;
    // The second run shows that Start arms the same triggers again.
    for (int run = 0; run < 2; ++run) {
        Start();
        state->NotifyItemSpawned(ItemType::BOMB);
        RunSeconds(4);
        // Paused time does not count: 4 seconds before and 1.2 after pass the delay of 5. The bomb
        // is not SPECIAL, so its spawn brings no hint.
        state->SetPaused(true);
        RunSeconds(10);
        EXPECT_THAT(fired, ElementsAre());
        state->SetPaused(false);
        RunSeconds(1.2);
        EXPECT_THAT(fired, ElementsAre(TutorialStoryType::INACTIVITY));
        state->CollectPoints(40);
        state->CollectPoints(-5);
        state->CollectPoints(-5);
        state->ActivateBonus();
        // From here the hints follow after 0, 1 and 2 seconds, and the second loss of points adds
        // none.
        state->NotifyItemSpawned(ItemType::BOLT);
        RunSeconds(3);
        EXPECT_THAT(fired, ElementsAre(TutorialStoryType::INACTIVITY, TutorialStoryType::FIRST_NEGATIVE_SCORE,
                                       TutorialStoryType::FIRST_BONUS, TutorialStoryType::FIRST_SPAWN_SPECIAL));
    }
}

TEST_F(MiniGameTutorialTest, ATapKeepsTheHintAwayAndNothingFiresAfterTheEnd) {
    Add<InactivityTrigger>()->delay = 2;
    Add<FirstBonusTrigger>()->delay = 1;
    Start();
    RunSeconds(1);
    state->CollectPoints(0);
    state->ActivateBonus();
    // The bonus hint is still a second away and is dropped; later events on the same state go
    // unheard.
    tutorial->StopTracking();
    RunSeconds(5);
    state->ActivateBonus();
    RunSeconds(5);
    EXPECT_THAT(fired, ElementsAre());
}

} // namespace
} // namespace Pellory
