/*
 * Renders the streaming hero into the interface and lets them act out the run. OnCreate prepares
 * camera and actor, slides the hero into view and then subscribes to the populator's events. The
 * handlers pick an animation, an expression or both, and pass each expression through
 * SetExpression, which remembers the last one in order to clear it. Bonus mode takes precedence
 * over points, and the exit takes precedence over both.
 */
#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/scene/layers.h"
#include "engine/tween/tweens.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/minigame/model/item_type.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "ui/graphics/render_texture_view.h"

namespace Pellory {
namespace {

/// Shows the hero who is streaming. Their animation and expression react to what happens in the run.
class StreamerCharacterView final : public RenderTextureView {
public:
    static void Describe(Fields<StreamerCharacterView>& fields);

protected:
    void OnCreate() override;

private:
    // The numbers of the animations and expressions in the hero's `actorContentSettings`.
    enum Animation {
        // The values count up from 0, so IDLE is 0 and DEFEAT is 4. Inserting a name in the middle
        // would shift the later ones away from their animations.
        IDLE_ANIMATION_INDEX,
        FOCUS_ANIMATION_INDEX,
        INTENSE_ANIMATION_INDEX,
        VICTORY_ANIMATION_INDEX,
        DEFEAT_ANIMATION_INDEX
    };
    // None of these is 0, which lets `lastExpressionIndex` use 0 for "no expression yet".
    enum Expression {
        OPEN_MOUTH_EXPRESSION_INDEX = 4,
        ANGRY_EXPRESSION_INDEX = 6,
        SMILE_EXPRESSION_INDEX = 7,
        SAD_EXPRESSION_INDEX = 8
    };

    void OnPoints(Streamer::ItemCategoryType category);
    void OnBonusMode();
    void OnExit();
    void SetExpression(Expression expression);
    float StrengthOf(Expression expression) const;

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

    int lastExpressionIndex = 0;
};

} // namespace

using Streamer::ItemCategoryType;

void StreamerCharacterView::Describe(Fields<StreamerCharacterView>& fields) {
    using Self = StreamerCharacterView;
    // The timings and the expression targets are not listed, so they keep the defaults given in
    // the class.
    fields.Inherit<RenderTextureView>()
        .Add("game", &Self::streamerPopulator)
        .Add("actor", &Self::actor)
        .Add("actorContentSettings", &Self::actorContentSettings)
        .Add("heroContainer", &Self::heroContainer)
        .Add("heroInitialPosition", &Self::heroInitialPosition)
        .Add("heroTargetPosition", &Self::heroTargetPosition);
}

void StreamerCharacterView::OnCreate() {
    using Self = StreamerCharacterView;
    // Has to run before `renderCamera` is used, since that member belongs to the base class.
    RenderTextureView::OnCreate();
    // The camera's position is relative to the hero's stage.
    renderCamera->Node().SetParent(heroContainer->Parent(), Keep::Local);
    renderCamera->Node().SetActive(true);
    // The camera shows nothing but this layer.
    SetObjectLayerIncludingChildren(actor->Node(), Layers::IndexOf("Rewards"));
    // The settings must be in place before an animation is chosen, because the indices refer to
    // their contents.
    actor->Initialize(actorContentSettings);
    actor->SetAnimation(IDLE_ANIMATION_INDEX);
    // The camera hangs on the container's parent, not on the container, so the hero moves through
    // the picture while the camera stays put. With the defaults the move starts after 0.5 s and
    // ends at 1.5 s, with a slight overshoot from OutBack.
    heroContainer->SetLocalPosition(heroInitialPosition);
    Tweens::MoveLocal(*heroContainer, heroTargetPosition, heroPositionAnimationDuration)
        .WithDelay(heroPositionAnimationDelay)
        .WithEase(Ease::OutBack);

    // Subscribing last means that the handlers find an actor that is already initialized.
    streamerPopulator->OnBonusModeUpdated.Add({this, &Self::OnBonusMode});
    streamerPopulator->OnCollectedPoints.Add({this, &Self::OnPoints});
    streamerPopulator->OnExitStarted.Add({this, &Self::OnExit});
    // Needs the populator's State() to exist by the time this view is created.
    streamerPopulator->State()->OnPauseUpdate.Add({this, [this](bool isPaused) { actor->SetPaused(isPaused); }});
}

void StreamerCharacterView::OnPoints(ItemCategoryType category) {
    // During the bonus mode, points don't change the expression from `OnBonusMode`.
    if (streamerPopulator->BonusModeEnabled())
        return;
    // One flip serves both branches and chooses between the two expressions of a pair. Any
    // category other than NEGATIVE counts as good news.
    const bool coinFlip = Random::Shared().Range(0, 2) == 1;
    if (category == ItemCategoryType::NEGATIVE)
        SetExpression(coinFlip ? ANGRY_EXPRESSION_INDEX : SAD_EXPRESSION_INDEX);
    else
        SetExpression(coinFlip ? OPEN_MOUTH_EXPRESSION_INDEX : SMILE_EXPRESSION_INDEX);
}

// Called at both the start and the end of bonus mode. The event carries no value, so the mode is
// read from the populator, which must have updated it before it raises the event.
void StreamerCharacterView::OnBonusMode() {
    actor->SetAnimation(streamerPopulator->BonusModeEnabled() ? INTENSE_ANIMATION_INDEX : VICTORY_ANIMATION_INDEX);
    SetExpression(SMILE_EXPRESSION_INDEX);
}

// Doesn't check for bonus mode, so the result shows even if the run ends during a bonus.
// LevelWon() has to be settled before OnExitStarted fires.
void StreamerCharacterView::OnExit() {
    const bool won = streamerPopulator->State()->LevelWon();
    actor->SetAnimation(won ? VICTORY_ANIMATION_INDEX : DEFEAT_ANIMATION_INDEX);
    SetExpression(won ? SMILE_EXPRESSION_INDEX : ANGRY_EXPRESSION_INDEX);
}

// Going from angry to smile, this sets expression 6 back to 0 and then raises 7 to 60 over 0.4 s.
// Without the first step, both would mix on the face. Repeating an expression clears it and raises
// it again.
void StreamerCharacterView::SetExpression(Expression expression) {
    if (lastExpressionIndex > 0)
        actor->SetExpression(lastExpressionIndex, /*target=*/0);
    actor->SetExpression(expression, StrengthOf(expression), expressionDuration);
    lastExpressionIndex = expression;
}

/// Returns the expression's target, which is how strongly the face shows it at the end of the transition.
float StreamerCharacterView::StrengthOf(Expression expression) const {
    switch (expression) {
    case OPEN_MOUTH_EXPRESSION_INDEX: return openMouthExpressionTarget;
    case ANGRY_EXPRESSION_INDEX: return angryExpressionTarget;
    case SMILE_EXPRESSION_INDEX: return smileExpressionTarget;
    // Covers the sad expression. A value added to the enum would also get this strength of 100
    // until it has a case of its own.
    default: return sadExpressionTarget;
    }
}

// The class is in an unnamed namespace, so other sources can't name it and depend on this entry in
// the registry to create it.
const Registration streamerCharacterView([](TypeRegistry& types) { types.Add<StreamerCharacterView>(); });

} // namespace Pellory
