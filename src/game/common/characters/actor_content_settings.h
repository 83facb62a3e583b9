#pragma once

#include "engine/assets/asset.h"
#include "runtime/enum_names.h"
#include "runtime/fields.h"

namespace Pellory {

/// The numbers of the animations in the settings "Actors/Conversation". Each is an index into
/// `ActorContentSettings::animations`.
enum class ActorAnimationType { Idle, Walking, Thinking, Talk, Celebrate, Wave, Upset, WaveLoop };

/// The numbers of the facial expressions in the settings "Actors/Conversation". Each is an index into
/// `ActorContentSettings::expressions`.
enum class ActorExpressionType { Happy, Angry, Surprised, Blink, GentleSmile, OpenMouth, Smile, Smirk, Sad };

/// Assigns numbers to the animations and facial expressions of a close-up actor. The server's tables use the numbers of
/// the settings "Actors/Conversation". Some screens have their own settings with other numbers.
class ActorContentSettings final : public Asset {
public:
    static void Describe(Fields<ActorContentSettings>& fields);

    /// The animator's triggers that start the animations.
    std::vector<std::string> animations;
    /// The names of the face's blend shapes, without their prefix.
    std::vector<std::string> expressions;
};

} // namespace Pellory
