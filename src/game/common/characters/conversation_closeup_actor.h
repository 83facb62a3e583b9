#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "runtime/dictionary.h"

namespace Engine {
class Animator;
}

namespace Nuvo {
class AlphaMaterialGroup;
}

namespace Pellory {

class ActorContentSettings;
class CloseupFace;

/// A character in close-up. Its animations and facial expressions are selected by the numbers that
/// `ActorContentSettings` assigns to them.
class ConversationCloseupActor final : public Component {
public:
    static constexpr int DEFAULT_IDLE_ANIMATION_TYPE = 0;

    void Initialize(Ref<ActorContentSettings> settings) { actorContentSettings = std::move(settings); }

    void SetDefaultAnimation() { SetAnimation(DEFAULT_IDLE_ANIMATION_TYPE); }
    void SetAnimation(int type);
    /// Blends one facial expression to the weight `target`, from 0 to 100. The weights of the others don't change. If
    /// `duration` is 0, the blend takes `blendShapeTransitionDuration`.
    void SetExpression(int type, float target, float duration = 0);
    void SetAlpha(float alpha);
    void SetPaused(bool paused);

    static void Describe(Fields<ConversationCloseupActor>& fields);
    static void Wire(ConversationCloseupActor& actor);

protected:
    void OnCreate() override;

private:
    /// Returns the name of the animation or facial expression with this index, from the list `namesField` of the
    /// settings. If there is none, logs this and returns null.
    const std::string* FindContent(std::vector<std::string> ActorContentSettings::* namesField,
                                   std::string_view kindForLog, std::string_view memberForLog, int index) const;

    Handle<Animator> actorAnimator;
    Handle<CloseupFace> headRenderer;
    float blendShapeTransitionDuration = 1;
    float rotationResetDuration = 0.2f;
    Handle<AlphaMaterialGroup> alphaMaterialGroup;
    Ref<ActorContentSettings> actorContentSettings;

    Dictionary<std::string, int> blendShapeTable;
    /// The latest tween of each blend shape's weight. The keys are the indices of the blend shapes.
    Dictionary<int, Tween> tweeners;
};

} // namespace Pellory
