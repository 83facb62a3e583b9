/*
 * Plays events of a small sound bank, written by the fixture, and checks their states and the
 * gains that reach the device. Clips are text files that hold a length, and `FakeDevice` plays
 * them as entries of the map `gains`, so a test sees which voices are alive and how loud they are.
 * A test that looks for voices calls `Listen` before it starts an event. The last test opens the
 * real mixer instead.
 */
#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_engine.h"
#include "runtime/files.h"
#include "tests/engine/data_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

/// Creates a sound clip from a file that contains only the clip's length in seconds.
Ref<SoundClip> LoadTestClip(const std::filesystem::path& file) {
    return New<SoundClip>(file, std::stod(ReadFile(file)));
}

using Gains = std::map<std::string, float>;

// Its entry in the shared map lives as long as the voice, so an empty map means silence. The
// clip's name is the key, so two voices of one clip would share an entry.
struct FakeVoice : Voice {
    FakeVoice(Gains& gains, std::string name) : gains(gains), name(std::move(name)) {}
    ~FakeVoice() override { gains.erase(name); }
    void SetGain(float gain) override { gains[name] = gain; }

    Gains& gains;
    std::string name;
};

struct FakeDevice : SoundDevice {
    explicit FakeDevice(Gains& gains) : gains(gains) {}

    // Sets the gain at once, so that the voice is in the map as soon as it plays. The key is the
    // file name without its extension: "sounds/day.clip" becomes "day". The fake never ends a
    // voice by itself; the entry goes when the owner drops the voice.
    std::unique_ptr<Voice> Play(const SoundClip& clip, bool, float gain) override {
        auto voice = std::make_unique<FakeVoice>(gains, clip.File().stem());
        voice->SetGain(gain);
        return voice;
    }

    Gains& gains;
};

class SoundTest : public DataTest {
protected:
    SoundTest() {
        TypeRegistry::Instance().FileType(".clip", &LoadTestClip);
        WriteData("sounds/day.clip", "0.5");
        WriteData("sounds/night.clip", "0.2");
        WriteData("sounds/damaged.ogg", "OggS");
        WriteData("settings/test_bank.xml", R"(<SoundBank bus="bus:/Test"><events>
          <Event path="event:/ping" clips="Sounds/Day"/>
          <Event path="event:/press" clips="Sounds/Day" sustain="true" tail="Sounds/Night"/>
          <Event path="event:/tune" clips="Sounds/Day, Sounds/Night" parameter="Hour" loop="true" fadeOut="1"/>
          <Event path="event:/damaged" clips="Sounds/Damaged"/>
          <Event path="event:/missing" clips="Sounds/Missing"/>
        </events></SoundBank>)");
    }

    void Listen() { SoundEngine::SetDevice(std::make_unique<FakeDevice>(gains)); }

    Gains gains;
};

TEST_F(SoundTest, AOneShotThatNobodyKeepsLastsItsClipEvenWithoutADevice) {
    Ref<SoundInstance> onlyReference = SoundEngine::CreateInstance("event:/ping");
    onlyReference->Start();
    // Leaves the test with nothing but a handle, which doesn't keep the instance alive. At 0.45
    // seconds the clip of 0.5 seconds still plays; at 0.6 it is over, and one frame later the
    // handle is empty.
    const Handle<SoundInstance> ping = std::exchange(onlyReference, nullptr);
    RunSeconds(0.45);
    EXPECT_EQ(ping->State(), SoundState::Playing);
    RunSeconds(0.15);
    RunFrames();
    EXPECT_FALSE(ping);
    EXPECT_THROW(SoundEngine::CreateInstance("event:/nothing"), KeyNotFoundError);
    EXPECT_THROW(SoundEngine::SetBusVolume("bus:/Nothing", 1), KeyNotFoundError);
}

TEST_F(SoundTest, ASustainedEventWaitsForItsCueAndIsValidUntilItsTailEnds) {
    Listen();
    const Ref<SoundInstance> press = SoundEngine::CreateInstance("event:/press");
    press->Start();
    RunSeconds(2);
    // The clip ended after 0.5 seconds, but without a cue the event goes on.
    EXPECT_EQ(press->State(), SoundState::Sustaining);
    press->Cue();
    press->Release();
    // The cue replaces the voice of "day" by the tail at once, without a frame in between. The
    // release doesn't cut the tail off: the instance stays valid for its 0.2 seconds.
    EXPECT_THAT(gains, ElementsAre(Pair("night", 1)));
    EXPECT_TRUE(press->IsValid());
    RunSeconds(0.2);
    EXPECT_FALSE(press->IsValid());
    EXPECT_THAT(gains, IsEmpty());
}

TEST_F(SoundTest, ALoopFollowsItsParameterVolumesMuteAndFade) {
    Listen();
    const Ref<SoundInstance> tune = SoundEngine::CreateInstance("event:/tune");
    tune->Start();
    RunSeconds(2);
    tune->SetParameter("Hour", 1);
    tune->SetVolume(0.5f);
    SoundEngine::SetBusVolume("bus:/", 0.5f);
    SoundEngine::SetBusVolume("bus:/Test", 0.5f);
    // The hour 1 picks the second clip, and the first stays as a voice with gain 0. The instance's
    // volume and those of both buses multiply: 0.5 * 0.5 * 0.5 = 0.125.
    EXPECT_THAT(gains, ElementsAre(Pair("day", 0), Pair("night", 0.125f)));
    SoundEngine::SetMuted(true);
    // Muting sets the gains to 0 but keeps the voices.
    EXPECT_THAT(gains, ElementsAre(Pair("day", 0), Pair("night", 0)));
    SoundEngine::SetMuted(false);

    tune->Stop(SoundStop::FadeOut);
    RunSeconds(0.5);
    // Half of the fade of 1 second has passed, which halves 0.125.
    EXPECT_THAT(gains, ElementsAre(Pair("day", 0), Pair("night", FloatNear(0.0625f, 1e-4f))));
    RunSeconds(0.5);
    EXPECT_EQ(tune->State(), SoundState::Stopped);
    EXPECT_THAT(gains, IsEmpty());
}

TEST_F(SoundTest, AMissingOrDamagedClipIsALineInTheLogAndSilence) {
    Listen();
    LogCapture log;
    for (const auto& [path, fault] :
         {std::pair("event:/missing", "Sounds/Missing"), {"event:/damaged", "damaged.ogg"}}) {
        const Ref<SoundInstance> instance = SoundEngine::CreateInstance(path);
        instance->Start();
        // Expects exactly one line per event: the missing clip is named by its address, the
        // damaged one by its file.
        EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr(fault)));
        RunFrames(3);
        EXPECT_EQ(instance->State(), SoundState::Stopped);
    }
    EXPECT_THAT(gains, IsEmpty());
}

TEST_F(SoundTest, TheMixerOpensOnADummyDriverAndAMissingOneMeansSilence) {
    setenv("SDL_AUDIODRIVER", "none-such", 1);
    EXPECT_FALSE(SoundDevice::OpenSpeakers());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const std::unique_ptr<SoundDevice> speakers = SoundDevice::OpenSpeakers();
    // Comes before the assertion, which would leave the test on failure and keep the variable set
    // for later tests.
    unsetenv("SDL_AUDIODRIVER");
    ASSERT_TRUE(speakers);
    EXPECT_TRUE(speakers->Play(*Assets::Get<SoundClip>("Sounds/Interface/Tap"), false, 1));
}

} // namespace
} // namespace Engine
