#include "game/home/scene/furniture_slot_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/tween/tweens.h"
#include "game/common/records/reward.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/scene/home_scene_references.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/widgets/collections/prefab_widget.h"

namespace Pellory {
namespace {

constexpr Color transparentWhiteColor = Color::White().WithAlpha(0);

std::vector<Handle<Renderer>> RenderersOf(const SceneNode& node) {
    return node.GetComponentsInChildren<Renderer>(Inactive::Include);
}

void SetColor(const std::vector<Handle<Renderer>>& renderers, Color color,
              const char* property = Material::colorProperty) {
    for (const Handle<Renderer>& renderer : renderers) {
        if (renderer)
            renderer->OwnMaterial()->SetColor(property, color);
    }
}

Handle<Camera> SceneCamera() {
    return HomeSceneReferences::Instance().homeCamera->cameraComponent;
}

} // namespace

void FurnitureSlotController::OnCreate() {
    if (slotCanvas)
        slotCanvas->SetWorldCamera(SceneCamera());
    const Dictionary<std::string, int> ordersFromXml = std::exchange(renderOrders, {});
    // Upper and lower case don't matter in these names.
    for (const auto& [rendererName, order] : ordersFromXml)
        renderOrders.Add(ToLower(rendererName), order);

    const auto onPieceAdded = [this](Handle<SceneNode> piece) {
        UpdateRenderQueue();
        VignetteController* vignette = VignetteController::TryInstance();
        // If the room has the focus, the new piece must stay bright while the rest of the scene is dimmed.
        if (vignette && piece)
            vignette->Include(*piece);
    };
    prefabWidget->onAdded.Add({this, onPieceAdded});
}

std::string FurnitureSlotController::SlotKey() const {
    const Handle<WidgetModel> model = GetComponent<WidgetModel>();
    return model ? model->listenKey : "";
}

void FurnitureSlotController::UpdateRenderQueue() {
    for (const Handle<Renderer>& renderer : RenderersOf(Node())) {
        const int* order = renderOrders.Find(ToLower(renderer->Name()));
        renderer->SetSortingOrder(order ? *order : defaultRenderOrder);
    }
    if (highlightRenderer)
        highlightRenderer->SetSortingOrder(defaultRenderOrder + highlightRenderOrderOffset);
}

void FurnitureSlotController::Select(bool showHighlight) {
    // From now on, the slot animates changes of its furniture. The furniture that is already there has appeared without
    // an animation.
    if (!hasSubscribedToPrefabEvents) {
        hasSubscribedToPrefabEvents = true;
        prefabWidget->onAdded.Add({this, &FurnitureSlotController::OnPrefabAdded});
        prefabWidget->onWillRemove.Add({this, &FurnitureSlotController::OnPrefabWillBeRemoved});
    }
    if (selectDuration > 0)
        Tweens::JumpLocal(Node(), /*to=*/{}, selectJumpHeight, selectJumps, selectDuration);
    if (showHighlight && highlightRenderer)
        VignetteController::Instance().ShowLocalHighlight(highlightRenderer, /*pulsate=*/true);
}

void FurnitureSlotController::OnPrefabWillBeRemoved(Handle<SceneNode> piece, Callback<> cancelRemoval) {
    // `FinishUnequip` destroys the old furniture when its animation has ended.
    cancelRemoval();
    // An earlier piece may still be disappearing. Completing its animation destroys it, and may start `equipTween`,
    // which is therefore killed last.
    unequipTween.Complete();
    equipTween.Kill();
    Unequip(piece);
}

void FurnitureSlotController::OnPrefabAdded(Handle<SceneNode> piece) {
    if (!piece)
        return;
    if (!unequipTween)
        return Equip(*piece);
    // The new furniture waits until the old furniture has disappeared.
    piece->SetActive(false);
    waitingPiece = piece;
}

void FurnitureSlotController::Equip(SceneNode& piece) {
    UpdateRenderQueue();
    const Renderers renderers = RenderersOf(piece);
    // With this property, the new furniture isn't dimmed with the rest of the scene.
    SetColor(renderers, Color::White(), VignetteController::GLOBAL_COLOR_PROPERTY);
    if (equipDuration <= 0)
        return;
    equipTween.Kill();
    piece.SetLocalPosition(hiddenPosition);
    equipTween = Tweens::NewSequence()
                     .Append(TweenColor(renderers, transparentWhiteColor, Color::White(), equipDuration))
                     .Join(Tweens::MoveLocal(piece, {}, equipDuration).WithEase(equipEase));
}

void FurnitureSlotController::Unequip(const Handle<SceneNode>& piece) {
    const Renderers renderers = RenderersOf(*piece);
    if (unequipDuration <= 0 || renderers.empty())
        return FinishUnequip(piece);
    // The old furniture may not be fully opaque, and then fades out in less time.
    const Color currentColor = renderers.front()->OwnMaterial()->GetColor();
    const float duration = currentColor.a * unequipDuration;
    unequipTween = Tweens::NewSequence()
                       .Append(TweenColor(renderers, currentColor, transparentWhiteColor, duration))
                       .Join(Tweens::MoveLocal(*piece, hiddenPosition, duration).WithEase(unequipEase))
                       .OnComplete({this, [this, piece] { FinishUnequip(piece); }});
}

void FurnitureSlotController::FinishUnequip(const Handle<SceneNode>& piece) {
    unequipTween = {};
    piece->Destroy();
    const Handle<SceneNode> newPiece = std::exchange(waitingPiece, nullptr);
    if (newPiece) {
        newPiece->SetActive(true);
        Equip(*newPiece);
    }
}

Tween FurnitureSlotController::TweenColor(Renderers renderers, Color start, Color target, float duration) {
    SetColor(renderers, start);
    return Tweens::Between(start, target, duration, {this, [renderers](Color color) { SetColor(renderers, color); }});
}

void FurnitureSlotController::FadePiece(Color start, Color target, float duration) {
    pieceFade.Kill();
    pieceFade = TweenColor(RenderersOf(prefabWidget->Node()), start, target, duration);
}

void FurnitureSlotController::Show(float duration) {
    FadePiece(transparentWhiteColor, Color::White(), duration);
}

void FurnitureSlotController::Hide(float duration) {
    FadePiece(Color::White(), transparentWhiteColor, duration);
}

void FurnitureSlotController::FadeBadge(float alpha, float duration) {
    if (slotBadgeCanvas)
        Tweens::Fade(*slotBadgeCanvas, alpha, duration);
}

void FurnitureSlotController::Upgrade(float delay) {
    if (upgradeDuration > 0)
        Tweens::JumpLocal(Node(), /*to=*/{}, upgradeJumpHeight, upgradeJumps, upgradeDuration)
            .WithEase(upgradeEase)
            .WithDelay(delay);
}

/// In spite of its name, this runs at the beginning of the renovation's animation.
void FurnitureSlotController::CompleteRenovation(float duration, Callback<> onComplete) {
    if (ignoreRenovation)
        return onComplete.InvokeIfSet();
    const auto onHidden = [this, onComplete] {
        Node().SetLocalPosition({});
        // The slot animates its new furniture only if it has been selected before.
        Select(/*showHighlight=*/false);
        onComplete.InvokeIfSet();
    };
    // The furniture fades out while it rises. It stays invisible until `RestoreAfterRenovation` is called.
    Hide(duration);
    Tweens::MoveLocal(Node(), hiddenPosition, duration).OnComplete({this, onHidden});
}

void FurnitureSlotController::RestoreAfterRenovation(float duration, float delay) {
    if (ignoreRenovation)
        return;
    Show(duration);
    pieceFade.WithDelay(delay);
}

void FurnitureSlotController::RevealRewards(const std::vector<Ref<Reward>>& rewards) {
    BurstRewardRevealUtility::RevealRewards(rewards, slotFocusTransform, /*onComplete=*/{}, SceneCamera());
}

void FurnitureSlotController::RevealStatusGainedRewards(int statusGained) {
    RevealRewards({New<Reward>(RewardType::ITEM, UserLandStateExtension::REWARD_ID_INFLUENCE, statusGained)});
}

void FurnitureSlotController::Buy() {
    if (!buyParticles)
        return;
    buyParticles->Node().SetActive(true);
    buyParticles->Play();
}

void FurnitureSlotController::Describe(Fields<FurnitureSlotController>& fields) {
    using Self = FurnitureSlotController;
    fields.Add("slotCanvas", &Self::slotCanvas)
        .Add("slotFocusTransform", &Self::slotFocusTransform)
        .Add("highlightRenderer", &Self::highlightRenderer)
        .Add("prefabWidget", &Self::prefabWidget)
        .Add("slotBadgeCanvas", &Self::slotBadgeCanvas)
        .Add("buyParticles", &Self::buyParticles)
        .Add("primaryView", &Self::primaryViewCameraFocusTarget)
        .Add("secondaryView", &Self::secondaryViewCameraFocusTarget)
        .Add("defaultRenderOrder", &Self::defaultRenderOrder)
        .Add("highlightRenderOrderOffset", &Self::highlightRenderOrderOffset)
        .Add("renderOrders", &Self::renderOrders)
        // New furniture comes from this position, and old furniture goes there.
        .Add("equipTargetPosition", &Self::hiddenPosition)
        .Add("equipDuration", &Self::equipDuration)
        .Add("equipEase", &Self::equipEase)
        .Add("unequipDuration", &Self::unequipDuration)
        .Add("unequipEase", &Self::unequipEase)
        .Add("selectDuration", &Self::selectDuration)
        .Add("selectPower", &Self::selectJumpHeight)
        .Add("selectJumps", &Self::selectJumps)
        .Add("upgradeDuration", &Self::upgradeDuration)
        .Add("upgradePower", &Self::upgradeJumpHeight)
        .Add("upgradeJumps", &Self::upgradeJumps)
        .Add("upgradeEase", &Self::upgradeEase)
        .Add("ignoreRenovation", &Self::ignoreRenovation);
}

const Registration furnitureSlotController([](TypeRegistry& types) { types.Add<FurnitureSlotController>(); });

} // namespace Pellory
