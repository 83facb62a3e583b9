/*
 * Declares a render-texture view that holds a closeup actor and reacts to points, bonus mode and
 * the exit of a run. Reactions draw on two index sets, animations and facial expressions, and each
 * expression has its own tunable target.
 */
#pragma once

#include "game/minigame/model/item_type.h"
#include "ui/graphics/render_texture_view.h"

namespace Pellory {

class ActorContentSettings;
class ConversationCloseupActor;
class StreamerPopulator;

/// The hero who streams. They take part in the run.
class StreamerCharacterView final : public RenderTextureView {
public:
    static void Describe(Fields<StreamerCharacterView>& fields);

protected:
    void OnCreate() override;

private:
    // Of the stream's own actor settings.
    enum Animation {
        // Counts from 0 in declared order, so idle is 0 and defeat is 4. Inserting or reordering
        // entries shifts the later indices away from the settings they refer to.
        IDLE_ANIMATION_INDEX,
        FOCUS_ANIMATION_INDEX,
        INTENSE_ANIMATION_INDEX,
        VICTORY_ANIMATION_INDEX,
        DEFEAT_ANIMATION_INDEX
    };
    enum Expression {
        // The values are explicit because they have gaps: 5 is skipped.
        OPEN_MOUTH_EXPRESSION_INDEX = 4,
        ANGRY_EXPRESSION_INDEX = 6,
        SMILE_EXPRESSION_INDEX = 7,
        SAD_EXPRESSION_INDEX = 8
    };

    void OnPoints(Streamer::ItemCategoryType category);
    // Receives no flag, so the call alone doesn't tell whether the mode begins or ends.
    void OnBonusMode();
    void OnExit();
    void SetExpression(Expression expression);
    float TargetOf(Expression expression) const;

    Handle<StreamerPopulator> streamerPopulator;
    Handle<ConversationCloseupActor> actor;
    Ref<ActorContentSettings> actorContentSettings;
    Handle<SceneNode> heroContainer;
    Vector3 heroInitialPosition;
    Vector3 heroTargetPosition;
    float heroPositionAnimationDuration = 1;
    float heroPositionAnimationDelay = 0.5f;
    float expressionDuration = 0.4f;
    float openMouthExpressionTarget = 60;
    float angryExpressionTarget = 50;
    float smileExpressionTarget = 60;
    float sadExpressionTarget = 100;

    // Starts at 0, which matches no `Expression` value (4, 6, 7 or 8).
    int lastExpressionIndex = 0;
};

} // namespace Pellory
