/*
 * Plays sounds through BaseAudioController and checks what SoundEngine then has audible, which
 * samples reach the device and what is logged. A sound is found in two steps: the event map leads
 * from a name to a path, and the sound bank from the path to an event with its clips. Tests use
 * either the shipped data or the small map and bank that the fixture writes, which a controller
 * takes up through LoadEventMap. Taking entries from the log empties it, so each check sees only
 * what came after the one before.
 */
#include "audio/audio_emitter_ui.h"
#include "audio/base_audio_controller.h"
#include "audio/base_audio_event_instance.h"
#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_engine.h"
#include "runtime/files.h"
#include "runtime/regex.h"
#include "runtime/text.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/support/log_capture.h"
#include "ui/ui_registration.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class TestController : public BaseAudioController {
    std::string AssetBundleEventMapName() const override { return "Test/Events"; }
};

class AudioTest : public CanvasTest {
protected:
    AudioTest() {
        RegisterUiTypes(TypeRegistry::Instance());
        // Three names lead to events of the bank below, "quiet" to an empty path and "lost" to a
        // path that the bank does not have.
        WriteData(
            "test/events.json",
            R"({"press": "event:/press", "hold": "event:/hold", "tune": "event:/tune", "quiet": "", "lost": "x"})");
        // "press" has a tail but no clips, so it is silent while it sustains and is heard once it
        // is cued. "hold" is heard from the start and sustains, and "tune" loops.
        WriteData("test/bank.xml", R"(<SoundBank><events>
          <Event path="event:/press" sustain="true" tail="Sounds/Interface/Tap"/>
          <Event path="event:/hold" clips="Sounds/Interface/Tap" sustain="true"/>
          <Event path="event:/tune" clips="Sounds/Interface/Tap" loop="true"/>
        </events></SoundBank>)");
    }

    static BaseAudioController& AddController() { return *SceneNode::Create("Audio")->AddComponent<TestController>(); }

    BaseAudioController& AddControllerWithTestMap() {
        BaseAudioController& audio = AddController();
        audio.LoadEventMap();
        // Lets the load finish before a test plays anything by the new map.
        RunFrames(3);
        return audio;
    }

    void ShowButton(const std::string& eventName) {
        Show(R"(<Node><Canvas/><Node name="Button"><Component of="Image"/>
                  <AudioButtonEventCue eventName=")" +
             eventName + R"("/></Node></Node>)");
    }

    /// Taps the button that `ShowButton` has created, and returns the samples that are played. SDL's disk driver writes
    /// them into a file.
    std::string RecordTap() {
        const TempFolder folder;
        const std::filesystem::path file = folder.Path() / "heard.raw";
        // Has to be set before the device is opened, as SDL chooses its driver then. The driver's
        // variable is removed right afterwards, so that a device opened later does not write to
        // disk as well.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        SoundEngine::SetDevice(SoundDevice::OpenSpeakers());
        unsetenv("SDL_AUDIODRIVER");
        input.Tap(NodeNamed("Button"));
        EXPECT_THAT(SoundEngine::AudibleInstances(), SizeIs(1));
        // Silence is written too, so a file that is not empty proves nothing. The wait is for
        // 32768 bytes beyond the size at the tap: from 1000 bytes, it ends above 33768.
        const uintmax_t enough = std::filesystem::file_size(file) + 32768;
        EXPECT_TRUE(RunUntil([&] { return std::filesystem::file_size(file) > enough; }));
        RunSeconds(1);
        // Ends the writing before the file is read. The folder goes only when the method returns,
        // after the samples have been copied into the result.
        SoundEngine::SetDevice(nullptr);
        return ReadFile(file);
    }

    InputDriver input{[this] { RunFrames(); }};
    LogCapture log;
};

TEST_F(AudioTest, ATapIsHeardUnlessTheMasterVolumeIsZero) {
    ShowButton("interface.generic.forward");
    BaseAudioController& audio = AddController();
    // Silence is a run of zero bytes, for which the search gives npos. One other byte is enough to
    // count as heard.
    EXPECT_NE(RecordTap().find_first_not_of('\0'), std::string::npos);
    audio.ChangeMasterVolume(0);
    EXPECT_EQ(RecordTap().find_first_not_of('\0'), std::string::npos);
}

TEST_F(AudioTest, EveryNameThatIsPlayedLeadsToClipsOfItsOwn) {
    BaseAudioController& audio = AddController();
    const std::string json = ReadFile(ShippedDataFolder() / "audio_hook_list.json");
    const auto paths = FromJson<Dictionary<std::string, std::string>>(json);
    // Maps each clip to the first name that uses it. TryAdd refuses a clip that is already there,
    // so a second name with the same clip fails, and the message gives both.
    Dictionary<std::string, std::string> owners;
    for (const std::string& name : paths.Keys()) {
        // An unknown name becomes an event without clips, so it fails the check below and the loop
        // goes on to the next name.
        const std::vector<std::string> clips = audio.GetEventDescription(name).value_or(SoundEvent()).clips;
        EXPECT_FALSE(clips.empty()) << name;
        for (const std::string& clip : clips) {
            EXPECT_TRUE(Assets::Find<SoundClip>(clip)) << clip;
            EXPECT_TRUE(owners.TryAdd(clip, name)) << clip << " is heard for " << name << " and " << owners.At(clip);
        }
    }

    // The local server makes the client play a sound for each speaker in a conversation, such as "dialog.mabel". So
    // there must be a sound for each of them.
    const Regex speaker(R"re("speaker": "(\w+)")re");
    for (const RegexMatch& name : speaker.Matches(ReadFile(ShippedDataFolder() / "server/conversations.json")))
        EXPECT_TRUE(paths.Contains("dialog." + ToLower(name.Group(1)))) << name.Text();

    // Finds quoted names that begin with one of these words and have at least one part after a
    // dot. "stinger.reward.open" matches, while "music" alone does not.
    const Regex played(R"re("((?:dialog|home|interface|music|stinger)(?:\.[a-z_]+)+)")re");
    const HashSet<std::string> readable{".cpp", ".h", ".xml", ".json"};
    for (const char* folder : {"src", "data"}) {
        const std::filesystem::path root = ShippedDataFolder().parent_path() / folder;
        for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
            if (!readable.Contains(file.path().extension().native()))
                continue;
            for (const RegexMatch& name : played.Matches(ReadFile(file.path())))
                EXPECT_TRUE(paths.Contains(name.Group(1))) << name.Text() << " in " << file.path();
        }
    }
}

TEST_F(AudioTest, ALoopIsKeptUntilAOneShotOrTheControllersEndStopsIt) {
    BaseAudioController& audio = AddControllerWithTestMap();
    audio.PlayEvent("tune", /*looping=*/true, {{"Hour", 3}});
    const Ref<SoundInstance> loop = SoundEngine::AudibleInstances().at(0);
    // The loop is already running, so this starts no second one and leaves its "Hour" at 3.
    // SetVolume, in contrast, does reach the running sound.
    audio.PlayEvent("tune", /*looping=*/true, {{"Hour", 4}});
    audio.SetVolume("tune", 0.5f);
    EXPECT_THAT(SoundEngine::AudibleInstances(), ElementsAre(loop));
    EXPECT_EQ(loop->GetParameter("Hour"), 3);
    EXPECT_EQ(loop->Volume(), 0.5f);

    audio.PlayOneshot("tune");
    EXPECT_FALSE(loop->IsValid());
    // The one-shot has already ended the loop, so there is nothing left to stop, which is worth a
    // warning.
    audio.StopEvent("tune");
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(EndsWith("Cannot stop existing event \"tune\"")));

    audio.PlayEvent("tune", /*looping=*/true);
    const Ref<SoundInstance> second = SoundEngine::AudibleInstances().back();
    audio.DestroyImmediately();
    EXPECT_FALSE(second->IsValid());
}

TEST_F(AudioTest, ACallerSteersASoundOfItsOwn) {
    const Ref<BaseAudioEventInstance> press = AddControllerWithTestMap().CreateInstance("press");
    // Set before the start, the parameter and the volume have to be handed on to the sound that is
    // heard later.
    press->SetParameter("Hour", 3);
    press->SetVolume(0.5f);
    press->Start();
    RunSeconds(0.1);
    EXPECT_EQ(press->GetPlaybackState(), PlaybackState::SUSTAINING);
    // Releases the sustained event into its tail. Nothing of "press" is audible earlier, so the
    // first audible instance can be fetched only after this.
    press->TriggerCue();
    RunSeconds(0.1);
    const Ref<SoundInstance> heard = SoundEngine::AudibleInstances().at(0);
    EXPECT_EQ(heard->GetParameter("Hour"), 3);
    EXPECT_EQ(heard->Volume(), 0.5f);
    press->ResetParameters();
    EXPECT_EQ(heard->GetParameter("Hour"), 0);
    press->Stop(StopMode::IMMEDIATE);
    EXPECT_EQ(press->GetPlaybackState(), PlaybackState::STOPPED);
}

TEST_F(AudioTest, DataStartsCuesAndStopsSounds) {
    Show("<Node><AudioEmitterUI/></Node>");
    AudioEmitterUI& sounds = *SceneManager::FindComponent<AudioEmitterUI>();
    // Without a controller the request is dropped rather than kept, so the controller added next
    // starts nothing.
    sounds.PlayLoopingEvent("tune");
    AddControllerWithTestMap();
    EXPECT_THAT(SoundEngine::AudibleInstances(), IsEmpty()) << "there was no controller yet";
    sounds.PlayLoopingEvent("tune");
    EXPECT_THAT(SoundEngine::AudibleInstances(), SizeIs(1));
    sounds.StopEvent("tune");
    RunSeconds(1);
    EXPECT_THAT(SoundEngine::AudibleInstances(), IsEmpty());

    sounds.PlayLoopingEvent("press");
    RunSeconds(0.1);
    EXPECT_THAT(SoundEngine::AudibleInstances(), IsEmpty());
    sounds.CueEvent("press");
    RunSeconds(0.1);
    EXPECT_THAT(SoundEngine::AudibleInstances(), SizeIs(1));
}

TEST_F(AudioTest, AButtonCuesItsTailOnlyWhenReleasedOnItAndNotMuted) {
    ShowButton("press");
    const Vector2 inside = InputDriver::PointOf(NodeNamed("Button"));
    // There is no controller yet. The tap must pass without a warning, which the last line of the
    // test checks.
    input.Tap(inside);
    BaseAudioController& audio = AddControllerWithTestMap();
    // Presses inside the button, moves through the points, releases at the last one and tells
    // whether anything sounds shortly after. The second at the start lets the tail of the stroke
    // before fade, which would otherwise be taken for this one's. A stroke needs at least one
    // point, as the release is at its last.
    const auto hearsTail = [&](std::vector<Vector2> stroke) {
        RunSeconds(1);
        input.Press(inside);
        for (const Vector2 point : stroke)
            input.MoveTo(point);
        input.Release(stroke.back());
        RunSeconds(0.2);
        return !SoundEngine::AudibleInstances().empty();
    };
    const Vector2 outside = inside + Vector2{200, 0};
    EXPECT_TRUE(hearsTail({inside}));
    EXPECT_FALSE(hearsTail({outside}));
    EXPECT_TRUE(hearsTail({outside, inside}));
    audio.ChangeMasterVolume(0);
    EXPECT_FALSE(hearsTail({inside}));
    EXPECT_THAT(log.TakeWarnings(), IsEmpty());
}

TEST_F(AudioTest, AButtonThatVanishesUnderTheFingerSoundsAgain) {
    ShowButton("hold");
    AddControllerWithTestMap();
    const Vector2 inside = InputDriver::PointOf(NodeNamed("Button"));
    for (int press = 1; press <= 2; ++press) {
        input.Press(inside);
        EXPECT_THAT(SoundEngine::AudibleInstances(), SizeIs(1)) << press;
        // Has to end the sustained sound, because the release below finds no active button. A
        // sound left over from the first round would be counted in the second, where just one is
        // expected.
        NodeNamed("Button").SetActive(false);
        RunSeconds(1);
        input.Release(inside);
        NodeNamed("Button").SetActive(true);
    }
}

TEST_F(AudioTest, TheLoadedMapReplacesTheShippedOneAndOnlyUnknownNamesAndPausesWarn) {
    BaseAudioController& audio = AddControllerWithTestMap();
    // A second controller does not take the place of the first as the instance.
    AddController();
    EXPECT_EQ(BaseAudioController::TryInstance(), &audio);
    // The first two are in the test map and stay silent without a warning. The third is only in
    // the shipped map, which the test map has replaced.
    for (const char* name : {"quiet", "lost", "stinger.reward.open"})
        BaseAudioController::Play(name);
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(EndsWith("\"stinger.reward.open\" is not present in the list")));
    EXPECT_FALSE(audio.CreateInstance("lost"));
    EXPECT_EQ(audio.CreateInstance("tune")->GetPlaybackState(), PlaybackState::STOPPED);

    FrameLoop::SetPaused(true);
    audio.PlayOneshot("tune");
    EXPECT_THAT(
        log.TakeWarnings(),
        ElementsAre(EndsWith("Attempting to play event with name \"tune\" while app is not active.  Returning.")));
    EXPECT_THAT(SoundEngine::AudibleInstances(), IsEmpty());
}

TEST_F(AudioTest, ABrokenMapKeepsTheOldOneAndABrokenBankIsReportedOnce) {
    // Neither can be read: the map is cut off after its first brace, and the bank is refused with
    // a DataError.
    WriteData("test/events.json", "{");
    WriteData("test/bank.xml", R"(<SoundBank loudness="11"/>)");
    BaseAudioController& audio = AddControllerWithTestMap();
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Error deserializing"), HasSubstr("DataError")));
    audio.PlayOneshot("stinger.reward.open");
    // The second play adds no further report, so the two errors below are one report and its
    // cause. That no warning follows shows that the shipped map still knows the name.
    audio.PlayOneshot("stinger.reward.open");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("could not be initialized"), HasSubstr("DataError")));
    EXPECT_THAT(log.TakeWarnings(), IsEmpty());
}

} // namespace
} // namespace Nuvo
