#include "engine/tween/sequence.h"

#include "engine/tween/timeline.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace Engine {
namespace {

class SequenceTimeline final : public Timeline {
public:
    double End() const { return repetitionLength; }
    double LastStart() const { return lastStart; }

    void AddInterval(double seconds) { MakeRoomFor(repetitionLength, seconds); }
    void AddCall(double start, Callback<> call) { Add({start, nullptr, std::move(call)}, 0); }

    void AddTween(double start, const Ref<Timeline>& tween) {
        if (tween->isPartOfSequence || tween == this)
            throw ArgumentError("A tween can be a step of only one other sequence");
        tween->isPartOfSequence = true;
        tween->repetitions = std::max(tween->repetitions, 1);
        Add({start + std::exchange(tween->delay, 0), tween, nullptr}, tween->Length());
    }

    /// Whether the sequence must end because its target is gone. An endless sequence must also end if all its tweens
    /// were killed, for example because their targets are gone. It would otherwise play forever.
    bool IsTargetGone() const override {
        const auto isLost = [](const Ref<Step>& step) { return step->tween && !step->tween->IsAlive(); };
        const auto isMoving = [](const Ref<Step>& step) { return step->tween && step->tween->IsAlive(); };
        return Timeline::IsTargetGone() || (repetitions == Tween::forever && std::ranges::any_of(steps, isLost) &&
                                            std::ranges::none_of(steps, isMoving));
    }

    void Discard() override {
        Timeline::Discard();
        for (const Ref<Step>& step : std::exchange(steps, {})) {
            if (step->tween)
                step->tween->Discard();
        }
    }

private:
    /// A step of the sequence, which is either a tween or a callback.
    struct Step : Object {
        Step(double start, Ref<Timeline> tween, Callback<> call)
            : start(start), tween(std::move(tween)), call(std::move(call)) {}

        double start;
        Ref<Timeline> tween;
        Callback<> call;
        bool isReached = false;
    };

    void MakeRoomFor(double start, double length) {
        lastStart = start;
        repetitionLength = std::fmax(repetitionLength, start + length);
    }

    void Add(Step step, double length) {
        MakeRoomFor(step.start, length);
        const auto place = std::ranges::upper_bound(steps, step.start, {}, [](const Ref<Step>& s) { return s->start; });
        steps.insert(place, New<Step>(std::move(step)));
    }

    void Show(float progress, Motion motion) override {
        const uint32_t revisionAtStart = Revision();
        const double time = std::fmax(progress, 0.0f) * repetitionLength;
        UndoStepsAfter(time + roundingTolerance);
        for (const Ref<Step>& step : std::vector(steps)) {
            // A callback of an earlier step may have moved or ended the sequence.
            if (step->start > time + roundingTolerance || Revision() != revisionAtStart)
                break;
            Run(*step, std::fmax(time - step->start, 0.0), motion);
        }
    }

    void Run(Step& step, double time, Motion motion) const {
        if (step.tween) {
            step.isReached = true;
            if (!step.tween->IsComplete() || time + roundingTolerance < step.tween->Length())
                step.tween->Seek(time, motion);
        } else if (motion == Motion::Play && !step.isReached) {
            step.isReached = true;
            Call(step.call);
        }
    }

    void UndoChanges() override { UndoStepsAfter(/*time=*/-1); }

    /// Resets the steps that start after this time, the latest first. So if several steps change the same property, it
    /// gets the value that it had before the first of them.
    void UndoStepsAfter(double time) {
        for (const Ref<Step>& step : std::vector(steps) | std::views::reverse) {
            if (step->start > time && step->isReached) {
                step->isReached = false;
                if (step->tween)
                    step->tween->ReturnToStart();
            }
        }
    }

    void KillSteps() override {
        for (const Ref<Step>& step : std::vector(steps)) {
            if (step->tween)
                step->tween->Kill();
        }
    }

    /// Sorted by their start. Steps that start at the same time are in the order in which they were added.
    std::vector<Ref<Step>> steps;
    double lastStart = 0;
};

SequenceTimeline& AsSequence(const Handle<Timeline>& timeline) {
    return static_cast<SequenceTimeline&>(*timeline);
}

} // namespace

Sequence Sequence::Start() {
    return Sequence(New<SequenceTimeline>());
}

double Sequence::End() const {
    return timeline ? AsSequence(timeline).End() : 0;
}

Sequence Sequence::AppendInterval(double seconds) const {
    if (timeline)
        AsSequence(timeline).AddInterval(seconds);
    return *this;
}

Sequence Sequence::Join(const Tween& tween) const {
    return timeline ? Insert(AsSequence(timeline).LastStart(), tween) : *this;
}

Sequence Sequence::Insert(double seconds, const Tween& tween) const {
    if (timeline && tween)
        AsSequence(timeline).AddTween(std::fmax(seconds, 0.0), tween.timeline);
    return *this;
}

Sequence Sequence::InsertCallback(double seconds, Callback<> callback) const {
    if (timeline)
        AsSequence(timeline).AddCall(std::fmax(seconds, 0.0), std::move(callback));
    return *this;
}

} // namespace Engine
