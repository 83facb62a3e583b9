#pragma once

#include "engine/tween/tween.h"

namespace Engine {

/// A tween made of other tweens, pauses and calls. Start one with `Tweens::NewSequence`.
///
///     Tweens::NewSequence().Append(Tweens::Scale(icon, 1, 0.3f)).Join(Tweens::Fade(*glow, 1, 0.3f)).AppendInterval(1);
///
/// A step's own delay is added to its start. A tween that has ended, or refers to nothing, is left
/// out, and an endless one plays once. A step whose target is gone is skipped.
class Sequence : public Tween {
public:
    Sequence() = default;

    /// When everything added so far has ended.
    Sequence Append(const Tween& tween) const { return Insert(End(), tween); }
    Sequence AppendCallback(Callback<> callback) const { return InsertCallback(End(), std::move(callback)); }
    Sequence AppendInterval(double seconds) const;

    /// When the step added just before it starts.
    Sequence Join(const Tween& tween) const;

    /// At a time from the start of the sequence.
    Sequence Insert(double seconds, const Tween& tween) const;
    Sequence InsertCallback(double seconds, Callback<> callback) const;

private:
    friend class Tweens;

    explicit Sequence(const Ref<Timeline>& started) : Tween(started) {}
    static Sequence Start();

    double End() const;
};

} // namespace Engine
