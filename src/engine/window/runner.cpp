#include "engine/window/runner.h"

#include "engine/assets/load_pace.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/picture_file.h"
#include "engine/sound/sound_engine.h"
#include "engine/text/font_family.h"
#include "engine/window/screenshot.h"

#include <atomic>
#include <csignal>
#include <thread>

namespace Engine {
namespace {

using SteadyClock = std::chrono::steady_clock;

std::atomic<bool> isInterrupted = false;

/// Asks the program to end. After that, a second signal of the same kind ends the process at once, in case the program
/// hangs. This doesn't apply to `SIGHUP`, because a terminal that is closed sends it twice.
void OnInterrupt(int signal) {
    isInterrupted = true;
    if (signal != SIGHUP)
        std::signal(signal, SIG_DFL);
}

SteadyClock::duration FramePeriod() {
    return SteadyClock::duration(std::chrono::seconds(1)) / std::max(FrameLoop::targetFrameRate, 1);
}

} // namespace

Runner::Runner(RunOptions options) : options(std::move(options)) {
    FontFamily::RequireInstalled();
    if (this->options.headless)
        return;
    window.emplace(this->options.title);
    // Loading may take this part of each frame, so that animations stay smooth.
    LoadPace::limit = TimeSpan::FromMilliseconds(3);
    SoundEngine::SetDevice(SoundDevice::OpenSpeakers());
}

void Runner::Run() {
    isInterrupted = false;
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        // If the signal was ignored before, for example because of `nohup`, it stays ignored.
        if (std::signal(signal, OnInterrupt) == SIG_IGN)
            std::signal(signal, SIG_IGN);
    }
    try {
        RunFrames();
        SaveScreenshotIfRequested();
    } catch (const std::exception&) {
        FrameLoop::Quit();
        throw;
    }
    FrameLoop::Quit();
}

void Runner::RunFrames() {
    const SteadyClock::time_point start = SteadyClock::now();
    const auto isTimeUp = [&] {
        return options.seconds && std::chrono::duration<double>(SteadyClock::now() - start).count() >= *options.seconds;
    };
    SteadyClock::time_point nextFrame = start;
    do {
        std::this_thread::sleep_until(nextFrame);
        // If the program is late, it leaves out the frames that it has missed.
        nextFrame = std::max(nextFrame + FramePeriod(), SteadyClock::now());
        const TimeSpan eventWait = TimeSpan::FromMilliseconds(FrameLoop::IsPaused() ? 250 : 0);
        if (window)
            window->HandleEvents(eventWait);
        // The sounds are silent during a pause. Normally, each frame sets their volume, but no frame runs now.
        if (window && FrameLoop::IsPaused()) {
            SoundEngine::ApplyGains();
            continue;
        }
        FrameLoop::RunFrame();
        if (window)
            RunAndLogErrors(/*context=*/nullptr, [&] { window->Present(); });
    } while (!FrameLoop::IsQuitRequested() && !isInterrupted && !isTimeUp());
}

void Runner::SaveScreenshotIfRequested() {
    if (!options.screenshot.empty())
        PictureFile::SavePng(window ? window->Capture() : Screenshot::Capture(), options.screenshot);
}

} // namespace Engine
