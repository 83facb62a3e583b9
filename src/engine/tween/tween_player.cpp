/*
 * Holds the started animations and moves them once per frame. `Add` fills one shared list,
 * `Advance` plays and then prunes it, and `Clear` empties it at shutdown. Steps of a sequence drop
 * out, because their sequence holds and moves them.
 */
#include "engine/tween/tween_player.h"

#include "engine/frame/frame_loop.h"
#include "engine/tween/timeline.h"

namespace Engine {
namespace {

std::vector<Ref<Timeline>>& Timelines() {
    static std::vector<Ref<Timeline>> timelines;
    return timelines;
}

} // namespace

void TweenPlayer::Add(Ref<Timeline> timeline) {
    // The initializer runs once, so the frame loop calls `Advance` only once per phase.
    [[maybe_unused]] static const bool isInstalled = [] {
        FrameLoop::On(FramePhase::Tweens).Add(&Advance);
        FrameLoop::OnShutdown().Add(&Clear);
        return true;
    }();
    Timelines().push_back(std::move(timeline));
}

std::vector<Ref<Timeline>> TweenPlayer::All() {
    return Timelines();
}

bool TweenPlayer::IsPlayable(const Timeline& timeline) {
    return timeline.IsAlive() && !timeline.isPartOfSequence;
}

void TweenPlayer::Clear() {
    for (const Ref<Timeline>& timeline : std::exchange(Timelines(), {}))
        timeline->Discard();
}

void TweenPlayer::Advance() {
    // A callback can start other animations, so the loop uses a copy of the list.
    for (const Ref<Timeline>& timeline : std::vector(Timelines())) {
        // Checked right before each call, since an earlier callback may have killed this
        // animation.
        if (IsPlayable(*timeline))
            timeline->Advance();
    }
    std::erase_if(Timelines(), [](const Ref<Timeline>& timeline) { return !IsPlayable(*timeline); });
}

} // namespace Engine
