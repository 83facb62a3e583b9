/*
 * Plays the animations and facial expressions of a close-up character from plain numbers.
 * `FindContent` turns a number into a name from the lists in `ActorContentSettings`. An animation
 * name goes to the animator as a trigger, while an expression name is looked up in
 * `blendShapeTable` to get the index of a blend shape on the face. `OnCreate` fills that table, so
 * expressions can be found only after it has run with a face in place. Each expression is blended
 * by its own tween, stored by shape index, so different expressions can change at the same time.
 */
#include "game/common/characters/conversation_closeup_actor.h"

#include "engine/animation/animator.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/closeup_face.h"
#include "runtime/fields.h"
#include "ui/utility/alpha_material_controller.h"

#include <limits>

namespace Pellory {
namespace {

/// Removes the prefix from the name of a blend shape: "face.smile" becomes "smile".
std::string WithoutPrefix(const std::string& blendShape) {
    // Only the last dot counts, so "a.b.smile" also becomes "smile". A name without a dot, or
    // whose only dot comes first, such as ".smile", is kept whole.
    const size_t dot = blendShape.rfind('.');
    return dot == std::string::npos || dot == 0 ? blendShape : blendShape.substr(dot + 1);
}

} // namespace

void ConversationCloseupActor::OnCreate() {
    if (!headRenderer)
        return;
    // The stored value is the position of the shape in the face, so the table matches the face
    // only as long as the order of its shapes stays the same.
    for (int i = 0; i < headRenderer->BlendShapeCount(); ++i)
        blendShapeTable.Set(WithoutPrefix(headRenderer->BlendShapeName(i)), i);
}

// The member pointer selects which list to search, so animations and expressions share the same
// checks and messages. The result points into the settings' own list and must not be kept beyond a
// change to that list.
const std::string* ConversationCloseupActor::FindContent(std::vector<std::string> ActorContentSettings::* namesField,
                                                         std::string_view kindForLog, std::string_view memberForLog,
                                                         int index) const {
    const ActorContentSettings* settings = actorContentSettings.Get();
    const std::vector<std::string>* names = settings ? &(settings->*namesField) : nullptr;
    if (!names || names->empty()) {
        Logging::LogError("[{0}] Cannot play {1} because `actorContentSettings` or its member `{2}` is null or empty!",
                          Name(), kindForLog, memberForLog);
        return nullptr;
    }
    // `std::ssize` is signed, so a negative index compares correctly. With three names, 0 to 2 are
    // accepted, while -1 and 3 lead to the warning.
    if (index >= 0 && index < std::ssize(*names))
        return &names->at(index);
    Logging::LogWarning("[{0}] Unrecognized {1} type: {2}. Valid types are [0, {3}]!", Name(), kindForLog, index,
                        std::ssize(*names) - 1);
    return nullptr;
}

void ConversationCloseupActor::SetAnimation(int type) {
    // The lookup comes first, so an unknown type changes neither the rotation nor the animator.
    const std::string* trigger =
        FindContent(&ActorContentSettings::animations, /*kindForLog=*/"animation", /*memberForLog=*/"Animations", type);
    if (!trigger)
        return;
    // Turns the actor back to the rest rotation while the animation begins.
    Tweens::RotateLocal(Node(), Vector3::Zero(), rotationResetDuration);
    if (actorAnimator)
        actorAnimator->SetTrigger(*trigger);
}

void ConversationCloseupActor::SetExpression(int type, float target, float duration) {
    if (!headRenderer)
        return;
    const std::string* name = FindContent(&ActorContentSettings::expressions, /*kindForLog=*/"expression",
                                          /*memberForLog=*/"Expressions", type);
    if (!name)
        return;
    // The fallback lies below every valid index, so the range check that follows also catches a
    // name that is not in the table.
    const int shapeIndex = blendShapeTable.Get(*name, /*fallback=*/std::numeric_limits<int>::min());
    if (shapeIndex < 0 || shapeIndex >= headRenderer->BlendShapeCount()) {
        Logging::LogError("{0}: Character does not have a blend shape with index {1}:{2}, total count is {3}", Name(),
                          shapeIndex, *name, headRenderer->BlendShapeCount());
        return;
    }
    // Written as a negation so that a negative duration or NaN also selects the default.
    if (!(duration > 0))
        duration = blendShapeTransitionDuration;
    // Without this, the earlier blend of the same shape would go on writing its weight against the
    // new one.
    tweeners.Get(shapeIndex, /*fallback=*/{}).Kill();
    // The blend starts from the current weight. If a blend to 100 is interrupted at 40 and sent
    // back to 0, it continues from 40 without a jump.
    const Tween blend = Tweens::Between(headRenderer->BlendShapeWeight(shapeIndex), target, duration,
                                        {headRenderer, [face = headRenderer, shapeIndex](float weight) {
                                             face->SetBlendShapeWeight(shapeIndex, weight);
                                         }});
    tweeners.Set(shapeIndex, blend);
}

void ConversationCloseupActor::SetAlpha(float alpha) {
    if (alphaMaterialGroup)
        alphaMaterialGroup->SetAlpha(alpha);
}

// This stops only the animator. Blends of expressions and the turn back to the rest rotation are
// not paused here. Resuming sets the speed to 1, whatever it was before.
void ConversationCloseupActor::SetPaused(bool paused) {
    if (actorAnimator)
        actorAnimator->SetSpeed(paused ? 0 : 1);
}

void ConversationCloseupActor::Describe(Fields<ConversationCloseupActor>& fields) {
    using Self = ConversationCloseupActor;
    fields.Add("animator", &Self::actorAnimator)
        .Add("head", &Self::headRenderer)
        .Add("blendShapeTransitionDuration", &Self::blendShapeTransitionDuration)
        .Add("rotationResetDuration", &Self::rotationResetDuration)
        .Add("alphaMaterialGroup", &Self::alphaMaterialGroup)
        .Add("settings", &Self::actorContentSettings);
}

// Fills in only the handles that are still empty, so references that were set explicitly win.
// Inactive children are searched too. The settings are not searched for: they come from the
// "settings" field or from `Initialize`.
void ConversationCloseupActor::Wire(ConversationCloseupActor& actor) {
    if (!actor.actorAnimator)
        actor.actorAnimator = actor.GetComponentInChildren<Animator>(Inactive::Include);
    if (!actor.headRenderer)
        actor.headRenderer = actor.GetComponentInChildren<CloseupFace>(Inactive::Include);
    if (!actor.alphaMaterialGroup)
        actor.alphaMaterialGroup = actor.GetComponentInChildren<AlphaMaterialGroup>(Inactive::Include);
}

const Registration conversationCloseupActor([](TypeRegistry& types) {
    types.Add<ConversationCloseupActor>().Wire(&ConversationCloseupActor::Wire);
});

} // namespace Pellory
