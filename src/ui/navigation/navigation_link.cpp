#include "ui/navigation/navigation_link.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/controls/button.h"
#include "engine/controls/toggle.h"
#include "foundation/logging/logging.h"
#include "foundation/ui/transform_extension.h"
#include "runtime/fields.h"
#include "ui/assets/address_reference_asset.h"
#include "ui/assets/asset_manager.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Nuvo {
namespace {

struct PointerPose {
    /// The direction of a positive `pointerOffset`.
    Vector2 direction;
    float degrees;
};

/// The position and rotation of the guidance's hand for each `NavigationPointerDirection`, in the same order.
constexpr std::array<PointerPose, 4> pointerPoses{{{{0, -1}, 0}, {{0, 1}, 180}, {{1, 0}, 90}, {{-1, 0}, -90}}};

} // namespace

void NavigationLink::FormatTargets(const std::optional<DictionaryRef>& args) {
    if (args) {
        // Each target takes its parameters from `args`, such as the id of an item.
        for (const Ref<NavigationHint>& hint : targets)
            hint->Format(*args);
        if (const Value* id = args->Find("navigation_link_id"))
            linkId = id->As<NavigationLinkId>();
    }
    // From now on, the guidance can point at the link, even if its targets have no parameters.
    initialized = true;
    StartObserving();
}

void NavigationLink::OnLinkClicked() {
    if (NavigationController* controller = NavigationController::TryInstance())
        controller->CheckIsFollowing(*this);
}

bool NavigationLink::TakesParameters() const {
    return std::ranges::any_of(targets, [](const Ref<NavigationHint>& hint) { return !hint->paramKeys.empty(); });
}

bool NavigationLink::Completes(const Ref<NavigationHint>& target) const {
    return std::ranges::any_of(targets, [&](const Ref<NavigationHint>& hint) { return hint->Completes(target); });
}

void NavigationLink::ActivatePointer() {
    highlighted.SetVal(true);
    if (pointer)
        ShowOrHidePointer(); // The pointer stays hidden while the `NavigationController` hides it.
    else if (!navigationPointerAssetReference)
        Logging::LogError(this, "Null navigation pointer asset found");
    else
        AssetManager::Instantiate(navigationPointerAssetReference->address, /*releaseOnDestroy=*/true,
                                  {this, &NavigationLink::OnPointerLoaded}, &Node());
}

void NavigationLink::DeactivatePointer() {
    highlighted.SetVal(false);
    ShowOrHidePointer();
}

void NavigationLink::ShowOrHidePointer() const {
    const NavigationController* controller = NavigationController::TryInstance();
    if (pointer)
        pointer->SetActive(highlighted && controller && !controller->IsPointerHidden());
}

std::strong_ordering NavigationLink::CompareTo(const NavigationLink& other) const {
    return std::tuple(RenderEnabled(), RenderOrder(), SortingOrder()) <=>
           std::tuple(other.RenderEnabled(), other.RenderOrder(), other.SortingOrder());
}

bool NavigationLink::RenderEnabled() const {
    const Handle<Canvas> canvas = ParentCanvas();
    return !canvas || canvas->IsEnabled();
}

int NavigationLink::RenderOrder() const {
    for (const Handle<Canvas>& canvas : Node().GetComponentsInParent<Canvas>(Inactive::Include)) {
        if (canvas->OverridesSorting() || canvas->IsRoot())
            return canvas->SortingOrder();
    }
    return 0;
}

int NavigationLink::SortingOrder() const {
    const Handle<Canvas> canvas = ParentCanvas();
    return canvas ? canvas->SortingOrder() : 0;
}

void NavigationLink::Describe(Fields<NavigationLink>& fields) {
    fields.Add("targets", &NavigationLink::targets)
        .Add("targetsBehind", &NavigationLink::nodeBehind)
        .Add("pointer", &NavigationLink::navigationPointerAssetReference)
        .Add("direction", &NavigationLink::pointerDirection)
        .Add("pointerScale", &NavigationLink::pointerScale)
        .Add("pointerOffset", &NavigationLink::pointerOffset)
        .Add("disableOnBlockingLayers", &NavigationLink::disableOnBlockingLayers)
        .Add("canvasGroup", &NavigationLink::parentCanvasGroup);
}

void NavigationLink::Wire(NavigationLink& link) {
    // The player can reach the targets behind this link through it. An example is a menu that a button opens.
    if (link.nodeBehind) {
        for (const auto& linkBehind : link.nodeBehind->GetComponentsInChildren<NavigationLink>(Inactive::Include))
            link.targetsBehind.insert(link.targetsBehind.end(), linkBehind->targets.begin(), linkBehind->targets.end());
    }
    // Listens to the clicks of the first button or toggle on this node or beneath it, because some controls consist of
    // several nodes.
    for (const Handle<Selectable>& control : link.Node().GetComponentsInChildren<Selectable>(Inactive::Include)) {
        const Handle<Button> button = control.As<Button>();
        const Handle<Toggle> toggle = control.As<Toggle>();
        if (button || toggle) {
            (button ? button->onClick : toggle->onClick).Add({&link, &NavigationLink::OnLinkClicked});
            return;
        }
    }
}

void NavigationLink::OnEnable() {
    if (initialized)
        StartObserving();
}

void NavigationLink::OnDisable() {
    const Callback<> update{this, &NavigationLink::OnNavigationTargetUpdate};
    if (ViewManager* views = disableOnBlockingLayers ? ViewManager::TryInstance() : nullptr)
        views->hasBlockingViewsObservable.RemoveObservation(update);
    if (NavigationController* controller = initialized ? NavigationController::TryInstance() : nullptr) {
        controller->navigationTargetObservable.RemoveObservation(update);
        controller->RevokeHighlight(*this);
    }
}

void NavigationLink::StartObserving() {
    NavigationController* controller = NavigationController::TryInstance();
    if (!controller)
        return;
    const Callback<> update{this, &NavigationLink::OnNavigationTargetUpdate};
    controller->navigationTargetObservable.Observe(update);
    if (disableOnBlockingLayers)
        ViewManager::Instance().hasBlockingViewsObservable.Observe(update);
    OnNavigationTargetUpdate();
}

void NavigationLink::OnNavigationTargetUpdate() {
    NavigationController* controller = NavigationController::TryInstance();
    if (!controller)
        return;
    if (const Ref<NavigationHint> hint = CanBeHighlighted() ? BestHintFor(controller->NavigationTarget()) : nullptr)
        controller->RequestHighlight(*this, hint);
    else
        controller->RevokeHighlight(*this);
}

bool NavigationLink::CanBeHighlighted() const {
    const bool isFadedOut = parentCanvasGroup && parentCanvasGroup->Alpha() == 0;
    return IsActiveAndEnabled() && !isFadedOut &&
           !(disableOnBlockingLayers && ViewManager::Instance().HasBlockingViews());
}

Ref<NavigationHint> NavigationLink::BestHintFor(const Ref<NavigationHint>& wanted) const {
    if (!wanted || wanted->name.empty())
        return nullptr;
    Ref<NavigationHint> best;
    // Each hint describes a place to which guidance can lead. `targetsBehind` are the targets of other links, which
    // the player reaches through this one.
    for (const auto* hints : {&targets, &targetsBehind}) {
        for (const Ref<NavigationHint>& hint : *hints) {
            if (hint->Matches(wanted))
                best = best ? wanted->GetCloserMatch(best, hint) : hint;
        }
    }
    return best;
}

void NavigationLink::OnPointerLoaded(Handle<SceneNode> instance) {
    if (!instance || IsDestroyed())
        return AssetManager::ReleaseInstance(instance);
    const Handle<SceneNode> previousPointer = std::exchange(pointer, instance);
    AssetManager::ReleaseInstance(previousPointer);
    // Gives the guidance's hand the same layer as the canvas in which it is shown, so that the same camera draws both.
    // A canvas in the scene has another camera than the rest of the interface.
    if (const Handle<Canvas> canvas = ParentCanvas())
        TransformExtension::RecursiveSetLayer(*pointer, canvas->RootCanvas().Node().Layer());
    PlacePointer();
    ShowOrHidePointer();
}

void NavigationLink::PlacePointer() const {
    // The pointer is new, so it is still where its template has placed it.
    const PointerPose& pose = pointerPoses.at(static_cast<size_t>(pointerDirection));
    pointer->SetLocalPosition(pointer->LocalPosition() +
                              Vector3::FromXY(pose.direction * static_cast<float>(pointerOffset)));
    pointer->SetLocalEulerAngles({0, 0, pose.degrees});
    pointer->SetLocalScale(Vector3::One() * pointerScale);
    if (const Handle<Canvas> canvas = pointer->GetComponent<Canvas>(); canvas && ParentCanvas())
        canvas->SetSortingOrder(RenderOrder() + 1);
}

Handle<Canvas> NavigationLink::ParentCanvas() const {
    return GetComponentInParent<Canvas>(Inactive::Include);
}

} // namespace Nuvo
