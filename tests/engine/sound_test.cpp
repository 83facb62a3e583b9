#include "engine/sound/sound_engine.h"
#include "tests/engine/data_fixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;
using testing::Pair;

/// Eight bits, one channel, 1000 samples a second.
std::string WavFile(uint32_t milliseconds) {
    const auto word = [](uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
    return "RIFF" + word(36 + milliseconds) + "WAVEfmt " + word(16) + word(0x10001) + word(1000) + word(1000) +
           word(0x80001) + "data" + word(milliseconds) + std::string(milliseconds, '\x80');
}

using Gains = std::map<std::string, float>;

struct FakeVoice : Voice {
    FakeVoice(Gains& heard, std::string name) : heard(heard), name(std::move(name)) {}
    ~FakeVoice() override { heard.erase(name); }
    void SetGain(float gain) override { heard[name] = gain; }

    Gains& heard;
    std::string name;
};

struct FakeDevice : SoundDevice {
    explicit FakeDevice(Gains& heard) : heard(heard) {}

    std::unique_ptr<Voice> Play(const SoundClip& clip, bool, float gain) override {
        auto voice = std::make_unique<FakeVoice>(heard, clip.File().stem());
        voice->SetGain(gain);
        return voice;
    }

    Gains& heard;
};

class SoundTest : public DataTest {
protected:
    SoundTest() {
        WriteData("sounds/day.wav", WavFile(500));
        WriteData("sounds/night.wav", WavFile(200));
        WriteData("settings/test_bank.xml", R"(<SoundBank bus="bus:/Test"><events>
          <Event path="event:/ping" clips="Sounds/Day"/>
          <Event path="event:/press" clips="Sounds/Day" sustain="true" tail="Sounds/Night"/>
          <Event path="event:/tune" clips="Sounds/Day, Sounds/Night" parameter="Hour" loop="true" fadeOut="1"/>
        </events></SoundBank>)");
    }

    void Listen() { SoundEngine::SetDevice(std::make_unique<FakeDevice>(heard)); }

    Gains heard;
};

TEST_F(SoundTest, AOneShotThatNobodyKeepsLastsItsClipEvenWithoutADevice) {
    Ref<SoundInstance> kept = SoundEngine::CreateInstance("event:/ping");
    kept->Start();
    const Handle<SoundInstance> ping = std::exchange(kept, nullptr);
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
    EXPECT_EQ(press->State(), SoundState::Sustaining);
    press->Cue();
    press->Release();
    EXPECT_THAT(heard, ElementsAre(Pair("night", 1)));
    EXPECT_TRUE(press->IsValid());
    RunSeconds(0.2);
    EXPECT_FALSE(press->IsValid());
    EXPECT_THAT(heard, IsEmpty());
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
    EXPECT_THAT(heard, ElementsAre(Pair("night", 0.125f)));
    SoundEngine::SetMuted(true);
    EXPECT_THAT(heard, ElementsAre(Pair("night", 0)));
    SoundEngine::SetMuted(false);

    tune->Stop(SoundStop::FadeOut);
    RunSeconds(0.5);
    EXPECT_THAT(heard, ElementsAre(Pair("night", FloatNear(0.0625f, 1e-4f))));
    RunSeconds(0.5);
    EXPECT_EQ(tune->State(), SoundState::Stopped);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(SoundTest, TheMixerOpensOnADummyDriverAndAMissingOneMeansSilence) {
    setenv("SDL_AUDIODRIVER", "none-such", 1);
    EXPECT_FALSE(SoundDevice::OpenSpeakers());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const std::unique_ptr<SoundDevice> speakers = SoundDevice::OpenSpeakers();
    unsetenv("SDL_AUDIODRIVER");
    ASSERT_TRUE(speakers);
    EXPECT_TRUE(speakers->Play(*SoundEngine::GetEvent("event:/ping").clips.at(0), false, 1));
}

} // namespace
} // namespace Engine
