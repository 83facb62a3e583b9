/*
 * Checks that the stored master volume reaches the sound engine's root bus, both when the
 * controller first applies it and on a later change, and that an event becomes audible once the
 * event map is loaded.
 */
#include "engine/sound/sound_engine.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/preference_store.h"
#include "tests/engine/engine_fixture.h"

namespace Pellory {
namespace {

using AudioControllerTest = EngineTest;

TEST_F(AudioControllerTest, FollowsTheStoredVolumeAndStillPlaysWithTheMapThatComesAfterLogin) {
    const Ref<PreferenceStore> preferences = New<PreferenceStore>();
    preferences->SetMasterVolumeAmount(0.5f);
    SceneNode::Create("Audio")->AddComponent<AudioController>()->SetInitialMasterVolume();
    EXPECT_EQ(SoundEngine::BusVolume("bus:/"), 0.5f);
    preferences->SetMasterVolumeAmount(0.25f);
    EXPECT_EQ(SoundEngine::BusVolume("bus:/"), 0.25f);

    // The map is loaded only after the volume checks, so the bus has to follow the preference
    // without it.
    AudioController::Instance().LoadEventMap();
    RunFrames(3);
    AudioController::Play("stinger.reward.open");
    EXPECT_EQ(SoundEngine::AudibleInstances().size(), 1u);
}

} // namespace
} // namespace Pellory
