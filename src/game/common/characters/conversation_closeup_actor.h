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

/// A character large enough to act: it plays the animations, and shows the expressions, that its settings number.
class ConversationCloseupActor final : public Component {
public:
    static constexpr int DEFAULT_IDLE_ANIMATION_TYPE = 0;

    void Initialize(Ref<ActorContentSettings> settings) { actorContentSettings = std::move(settings); }

    void SetDefaultAnimation() { SetAnimation(DEFAULT_IDLE_ANIMATION_TYPE); }
    void SetAnimation(int type);
    /// Blends one expression towards a weight from 0 to 100 and leaves the others as they are. Without a duration, it
    /// takes the actor's own.
    void SetExpression(int type, float target, float duration = 0);
    void SetAlpha(float alpha);
    void SetPaused(bool paused);

    static void Describe(Fields<ConversationCloseupActor>& fields);
    static void Wire(ConversationCloseupActor& actor);

protected:
    void OnCreate() override;

private:
    /// The name that the settings give to a type, or null and a line in the log.
    const std::string* FindContent(std::vector<std::string> ActorContentSettings::* names, std::string_view kind,
                                   std::string_view member, int type) const;

    Handle<Animator> actorAnimator;
    Handle<CloseupFace> headRenderer;
    float blendShapeTransitionDuration = 1;
    float rotationResetDuration = 0.2f;
    Handle<AlphaMaterialGroup> alphaMaterialGroup;
    Ref<ActorContentSettings> actorContentSettings;

    Dictionary<std::string, int> blendShapeTable;
    /// The running blend of each shape.
    Dictionary<int, Tween> tweeners;
};

} // namespace Pellory
