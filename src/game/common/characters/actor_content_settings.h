#pragma once

#include "engine/assets/asset.h"
#include "runtime/enum_names.h"
#include "runtime/fields.h"

namespace Pellory {

/// What a close-up actor can play, by its place in `ActorContentSettings::animations`.
enum class ActorAnimationType { Idle, Walking, Thinking, Talk, Celebrate, Wave, Upset, WaveLoop };

/// What its face can show, by its place in `ActorContentSettings::expressions`.
enum class ActorExpressionType { Happy, Angry, Surprised, Blink, GentleSmile, OpenMouth, Smile, Smirk, Sad };

/// Gives numbers to an actor's animations and expressions. The two enumerations name those of `Actors/Conversation`,
/// which the game's tables use; a screen with other numbers brings settings of its own.
class ActorContentSettings final : public Asset {
public:
    static void Describe(Fields<ActorContentSettings>& fields);

    /// The triggers of the actor's animator.
    std::vector<std::string> animations;
    /// The names of the face's blend shapes.
    std::vector<std::string> expressions;
};

} // namespace Pellory
