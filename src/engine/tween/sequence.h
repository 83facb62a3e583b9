#pragma once

#include "engine/tween/tween.h"

namespace Engine {

/// A tween that consists of other tweens, pauses and callbacks. `Tweens::NewSequence` creates one:
///
///     Tweens::NewSequence().Append(Tweens::Scale(icon, 1, 0.3f)).Join(Tweens::Fade(*glow, 1, 0.3f)).AppendInterval(1);
///
/// The delay of a tween is added to its start in the sequence. A tween that has already ended isn't added, and an
/// endless one plays only once. If the target of a tween is gone, the tween is skipped.
class Sequence : public Tween {
public:
    Sequence() = default;

    /// Adds a tween that starts when everything before it has ended.
    Sequence Append(const Tween& tween) const { return Insert(End(), tween); }
    Sequence AppendCallback(Callback<> callback) const { return InsertCallback(End(), std::move(callback)); }
    Sequence AppendInterval(double seconds) const;

    /// Adds a tween that starts at the same time as the step that was added last.
    Sequence Join(const Tween& tween) const;

    /// Adds a tween that starts this many seconds after the start of the sequence.
    Sequence Insert(double seconds, const Tween& tween) const;
    Sequence InsertCallback(double seconds, Callback<> callback) const;

private:
    friend class Tweens;

    explicit Sequence(const Ref<Timeline>& started) : Tween(started) {}
    static Sequence Start();

    double End() const;
};

} // namespace Engine
