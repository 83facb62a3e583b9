#include "game/common/scenes/vignette_controller.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/ui/rect_transform_extension.h"
#include "game/common/scenes/vignette_overlay.h"
#include "runtime/fields.h"

namespace Pellory {

void VignetteController::Focus(const SceneNode& target) {
    Clear();
    focusedObject = New<VignetteTransition>(target, highlightColor);
    FadeTo(dimColor, fadeInDuration).OnComplete({this, &VignetteController::ResetFormerObjects});
    if (focusedPartName)
        FocusOnLocal(*focusedPartName);
}

void VignetteController::InstantFocus(const SceneNode& target) {
    Clear();
    ResetFormerObjects();
    focusedObject = New<VignetteTransition>(target, highlightColor);
    focusedObject->SetColor(Color::White());
    Material::SetSceneTint(dimColor);
}

void VignetteController::Unfocus() {
    FadeTo(Color::White(), fadeOutDuration).OnComplete({this, [this] {
                                                            Clear();
                                                            ResetFormerObjects();
                                                        }});
}

void VignetteController::Include(const SceneNode& addedNode) {
    if (focusedObject)
        focusedObject->Include(addedNode);
}

void VignetteController::FocusOnLocal(const std::string& name) {
    focusedPartName = name;
    FadeFigures(/*alpha=*/0, fadeInDuration);
    if (focusedObject)
        focusedObject->Focus(name, Color::White(), dimColor, fadeInDuration);
}

void VignetteController::UnfocusFromLocal() {
    focusedPartName.reset();
    FadeFigures(/*alpha=*/1, fadeOutDuration);
    if (focusedObject)
        focusedObject->Unfocus(Color::White(), fadeOutDuration);
}

void VignetteController::ShowLocalHighlight(const Handle<Renderer>& highlightRenderer, bool pulsate) {
    if (focusedObject)
        focusedObject->highlights->Show(highlightRenderer, Color::White().WithAlpha(0), fadeInDuration,
                                        pulsate ? std::optional(pulsateSettings) : std::nullopt);
}

void VignetteController::FocusObject(const SceneNode& target) {
    const Handle<RectTransform> object = target.GetComponent<RectTransform>();
    if (!object || !target.GetComponentInParent<Canvas>())
        return;
    circleTween.Kill();
    highlightedObject = object;
    shrunkFraction = 0;
    highlightGroup->SetAlpha(1);
    PlaceCircle();
    circleTween =
        TweenShrunkFraction(/*target=*/1, fadeInDuration).OnComplete({this, &VignetteController::OnCircleShrunk});
}

void VignetteController::ClearObjectFocus() {
    highlightedObject = nullptr;
    if (!circleTween)
        GrowCircle();
}

void VignetteController::Describe(Fields<VignetteController>& fields) {
    // The two values with "Percent" in their names are factors, such as 1.5.
    using Self = VignetteController;
    fields.Add("dimColor", &Self::dimColor)
        .Add("highlightColor", &Self::highlightColor)
        .Add("fadeInDuration", &Self::fadeInDuration)
        .Add("fadeOutDuration", &Self::fadeOutDuration)
        .Add("pulsateSettings", &Self::pulsateSettings)
        .Add("figures", &Self::figures)
        .Add("highlightGroup", &Self::highlightGroup)
        .Add("overlay", &Self::overlay)
        .Add("innerRadiusPercent", &Self::innerRadiusFactor)
        .Add("outerRadiusPercent", &Self::outerRadiusFactor)
        .Add("rootCanvas", &Self::vignetteCanvas);
}

void VignetteController::OnCreate() {
    Material::SetSceneTint(Color::White());
    highlightGroup->SetAlpha(0);
}

void VignetteController::OnDestroy() {
    Material::SetSceneTint(Color::White());
    SetFigureAlpha(1);
    SingletonBehaviour::OnDestroy();
}

void VignetteController::Clear() {
    colorFade.Kill();
    if (!focusedObject)
        return;
    focusedObject->ClearFocus(/*clearSelected=*/true);
    formerObjects.push_back(std::exchange(focusedObject, nullptr));
}

Tween VignetteController::FadeTo(Color endColor, float seconds) {
    colorFade.Kill();
    const auto setProgress = [=, this, startColor = Material::SceneTint()](float ratio) {
        SetColor(ratio, startColor, endColor);
    };
    colorFade = Tweens::Between(0.0f, 1.0f, seconds, {this, setProgress});
    return colorFade;
}

void VignetteController::SetColor(float ratio, Color startColor, Color endColor) {
    const Color undimmed = Color::White();
    Material::SetSceneTint(Color::Lerp(startColor, endColor, ratio));
    for (const Ref<VignetteTransition>& formerObject : formerObjects)
        formerObject->SetFadeOutColor(undimmed, endColor, ratio);
    if (!focusedObject)
        return;
    // If the focus passes from one object to another, the scene is usually dim already, so the new object becomes
    // bright gradually.
    const bool wasSceneDim = !formerObjects.empty();
    focusedObject->SetColor(wasSceneDim ? Color::Lerp(endColor, undimmed, ratio) : undimmed);
}

void VignetteController::ResetFormerObjects() {
    if (formerObjects.empty())
        return;
    for (const Ref<VignetteTransition>& formerObject : std::exchange(formerObjects, {}))
        formerObject->Reset();
    // Sets the colour of the focused object again. The same object may have been among the former ones, and `Reset` has
    // then removed the colour.
    if (focusedObject)
        focusedObject->SetColor(Color::White());
}

void VignetteController::SetFigureAlpha(float alpha) {
    figures->SetColor(Material::colorProperty, Color::White().WithAlpha(alpha));
}

void VignetteController::FadeFigures(float alpha, float seconds) {
    figureFade.Kill();
    figureFade = Tweens::Between(figures->GetColor().a, alpha, seconds, {this, &VignetteController::SetFigureAlpha});
}

Tween VignetteController::TweenShrunkFraction(float target, float seconds) {
    return Tweens::Between(shrunkFraction, target, seconds, {this, [this](float value) { shrunkFraction = value; }});
}

void VignetteController::PlaceCircle() {
    // Converts the object's rectangle into the units of the vignette's canvas. Without an object, the circle stays
    // around the last known rectangle until it is invisible.
    const Handle<Canvas> canvas = highlightedObject ? highlightedObject->GetComponentInParent<Canvas>() : nullptr;
    if (canvas)
        objectRect = RectTransformExtension::GetCanvasModelRect(*highlightedObject, canvas->RootCanvas(),
                                                                &vignetteCanvas->GetRectTransform());
    else if (highlightGroup->Alpha() == 0)
        return;
    // The circle is widest if `shrunkFraction` is 0, and just around the object if it is 1. `widestRect` extends by the
    // size of the screen in each direction from a corner of the object, so that the circle around it is off the screen.
    const Vector2 canvasSize = vignetteCanvas->GetRectTransform().Size();
    const Rect widestRect{objectRect.x - canvasSize.x, objectRect.y - canvasSize.y, 2 * canvasSize.x, 2 * canvasSize.y};
    currentHighlightRect = Rect::FromMinMax(Vector2::LerpUnclamped(widestRect.Min(), objectRect.Min(), shrunkFraction),
                                            Vector2::LerpUnclamped(widestRect.Max(), objectRect.Max(), shrunkFraction));
    const float radius = currentHighlightRect.Size().Magnitude() / 2;
    overlay->SetHole({currentHighlightRect.Center(), radius * innerRadiusFactor, radius * outerRadiusFactor});
}

void VignetteController::OnCircleShrunk() {
    // `ClearObjectFocus` doesn't interrupt the shrinking, so the circle only grows now.
    if (!highlightedObject)
        GrowCircle();
}

void VignetteController::GrowCircle() {
    circleTween =
        TweenShrunkFraction(/*target=*/0, fadeOutDuration).OnComplete({this, &VignetteController::OnCircleGrown});
}

void VignetteController::OnCircleGrown() {
    highlightGroup->SetAlpha(0);
}

const Registration vignetteController([](TypeRegistry& types) { types.Add<VignetteController>(); });

} // namespace Pellory
