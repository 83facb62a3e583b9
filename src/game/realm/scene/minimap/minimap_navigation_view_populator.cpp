/*
 * Fills the view data for the minimap's switches and fades the canvas groups that they control.
 * Saved preferences are read when populating starts; after that, an accepted tap changes the
 * member, saves it, rewrites the view data and updates the canvas groups. Marker layers follow the
 * bits of `hiddenMarkerFlags`, while category layers follow `IsHidden`, which combines
 * `selectedCategory` with `isOpeningOrClosing`. Presenting the view schedules the reveal of the
 * selected category. Dismissing it cancels that reveal, hides the category and returns the scene
 * to its default display mode.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tween.h"
#include "engine/tween/tweens.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/stores/preference_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/minimap/interior_type_category.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// The layers of markers on the minimap that the player can hide.
enum class MinimapToggleFlags { Zone = 2, March = 4, Group = 8 };

/// The controls of the minimap. The player can hide layers of markers, and select which category of buildings is
/// marked. When this view closes, the minimap closes, too.
class MinimapNavigationViewPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MinimapNavigationViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void OnViewWillTransition(TransitionType transitionType);
    void OnViewWillPresent();
    void OnViewWillDismiss();

    void UpdateMarkerLayers(bool animated);
    void OnLayerToggle(MinimapToggleFlags flag);

    /// Marks the buildings of this category, or none if the category is already selected.
    void OnLayerRadio(InteriorTypeCategory category);
    bool IsHidden(InteriorTypeCategory category) const;
    void WriteCategoryToggles();
    void UpdateCategoryLayers(InteriorTypeCategory category, bool animated);
    /// Shows or hides the marks on the minimap pictures in `changes`, as `IsHidden` decides.
    void OnCategoryLayersPlaced(const Dictionary<RealmCoordinate, RealmSceneController::MinimapLayers>& changes);

    void SetLayerHidden(const Handle<CanvasGroup>& layer, bool isHidden, bool animated) const;

    Handle<CanvasGroup> logoFader;
    LocalizedString cityNumberLabelFormat = "City: {0}";
    float toggleLayerFadeDuration = 0.3f;
    float transitionFadeDelay = 1.5f;
    float transitionFadeInDuration = 0.5f;

    // Null if no scene was current in `RuntimeInitialize`. The preferences and the view data are
    // still handled then, but no layer is changed.
    Handle<RealmSceneController> realmSceneController;
    Tween logoTween;
    Tween revealTween;
    /// A combination of `MinimapToggleFlags`. If a bit is set, its layer is hidden.
    int hiddenMarkerFlags = 0;
    InteriorTypeCategory selectedCategory = InteriorTypeCategory::None;
    /// While this is true, the marks of all categories are hidden.
    bool isOpeningOrClosing = true;
};

// Shared by the fades of marker layers and category layers, so that `OnViewWillDismiss` can finish
// them with one call.
constexpr const char* fadeId = "MinimapLayerFade";

// Builds the part of a widget key that names the category: an enumerator spelled `Foo` gives
// `foo_radio_params` and `is_foo_toggled`. Renaming an enumerator therefore changes the keys that
// the view has to use.
std::string NameOf(InteriorTypeCategory category) {
    return ToLower(EnumName(category));
}

} // namespace

void MinimapNavigationViewPopulator::RuntimeInitialize() {
    using Self = MinimapNavigationViewPopulator;
    realmSceneController = RealmSceneController::Current();
    // Each list holds one value of the type that `OnLayerRadio` or `OnLayerToggle` takes as its
    // parameter.
    for (const InteriorTypeCategory category : EnumValues<InteriorTypeCategory>())
        widgetData[NameOf(category) + "_radio_params"] = ListRef{category};
    widgetData["zone_toggle_params"] = ListRef{MinimapToggleFlags::Zone};
    widgetData["march_toggle_params"] = ListRef{MinimapToggleFlags::March};
    widgetData["group_toggle_params"] = ListRef{MinimapToggleFlags::Group};
    const RealmStore& realm = RealmStore::Instance();
    widgetData["current_city_name"] = realm.CurrentWorld() ? realm.CurrentWorld()->name : "";
    widgetData["current_realm_text"] = Format(cityNumberLabelFormat, realm.CurrentWorldId());
    AddCallback("on_layer_toggle", &Self::OnLayerToggle);
    AddCallback("on_layer_radio", &Self::OnLayerRadio);
    GetViewController()->AddWillTransitionEventListener({this, &Self::OnViewWillTransition});
}

void MinimapNavigationViewPopulator::StartRuntimePopulating() {
    const PreferenceStore& preferences = PreferenceStore::Instance();
    selectedCategory = static_cast<InteriorTypeCategory>(preferences.MinimapSelectedInteriorCategory());
    // A set flag means that the player has hidden this layer of markers.
    hiddenMarkerFlags = preferences.MinimapToggleFlags();
    UpdateMarkerLayers(/*animated=*/false);
    WriteCategoryToggles();
    if (!realmSceneController)
        return;
    auto& categoryLayers = realmSceneController->instantiatedMinimapToggleLayers;
    observations.ObserveDiff(categoryLayers, {this, &MinimapNavigationViewPopulator::OnCategoryLayersPlaced});
    // The observer reports later changes. This call handles the pictures that are already there,
    // by passing the whole dictionary as if all of it had changed.
    OnCategoryLayersPlaced(categoryLayers);
}

void MinimapNavigationViewPopulator::OnViewWillTransition(TransitionType transitionType) {
    if (transitionType == TransitionType::Present)
        OnViewWillPresent();
    else if (transitionType == TransitionType::Dismiss)
        OnViewWillDismiss();
}

void MinimapNavigationViewPopulator::OnViewWillPresent() {
    // The logo stays invisible during the delay and then fades in. With the default values, the
    // fade starts at 1.5 and ends at 2.
    logoFader->SetAlpha(0);
    logoTween = Tweens::Fade(*logoFader, 1, transitionFadeInDuration).WithDelay(transitionFadeDelay);
    const auto revealCategory = [this] {
        // Must be cleared first, because both calls below depend on `IsHidden`, which reports
        // every category as hidden while the flag is set.
        isOpeningOrClosing = false;
        WriteCategoryToggles();
        UpdateCategoryLayers(selectedCategory, /*animated=*/true);
    };
    revealTween = Tweens::After(transitionFadeDelay, {this, revealCategory});
}

void MinimapNavigationViewPopulator::OnViewWillDismiss() {
    // If the view closes before the delay has passed, `revealCategory` would otherwise still run,
    // clear the flag and show the category after the dismissal.
    revealTween.Kill();
    logoTween.Kill();
    logoFader->SetAlpha(0);
    // The markers and the category that was selected before may still be fading. This ends their fades at once, because
    // the minimap closes.
    Tweens::CompleteById(fadeId);
    isOpeningOrClosing = true; // Makes `UpdateCategoryLayers` hide the selected category, too.
    UpdateCategoryLayers(selectedCategory, /*animated=*/false);
    if (realmSceneController)
        realmSceneController->SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true,
                                                  /*interruptAnimation=*/true);
}

void MinimapNavigationViewPopulator::OnLayerToggle(MinimapToggleFlags flag) {
    // Flips one bit and leaves the others alone. From 4, where only March is hidden, toggling Zone
    // gives 6 and hides both; toggling Zone again gives 4.
    hiddenMarkerFlags ^= static_cast<int>(flag);
    PreferenceStore::Instance().SetMinimapToggleFlags(hiddenMarkerFlags);
    UpdateMarkerLayers(/*animated=*/true);
}

void MinimapNavigationViewPopulator::UpdateMarkerLayers(bool animated) {
    const Handle<RealmUICanvasController> canvases =
        realmSceneController ? realmSceneController->GetRealmUICanvasController() : nullptr;
    const auto updateLayer = [&](MinimapToggleFlags flag, const char* key,
                                 Handle<CanvasGroup> RealmUICanvasController::* layer) {
        const bool isHidden = (hiddenMarkerFlags & static_cast<int>(flag)) != 0;
        // Compares with the value last written for the view, so that toggling one layer doesn't
        // restart the fades of the other two. This has to happen before the next line overwrites
        // that value.
        const bool hasChanged = widgetData.Get(key) != Value(isHidden);
        widgetData[key] = isHidden; // In the view, a toggled layer is a hidden one.
        if (canvases && hasChanged)
            SetLayerHidden((*canvases).*layer, isHidden, animated);
    };
    updateLayer(MinimapToggleFlags::Zone, "is_zone_toggled", &RealmUICanvasController::zoneCanvasGroup);
    updateLayer(MinimapToggleFlags::March, "is_march_toggled", &RealmUICanvasController::marchCanvasGroup);
    updateLayer(MinimapToggleFlags::Group, "is_group_toggled", &RealmUICanvasController::groupCanvasGroup);
    SetDirty();
}

void MinimapNavigationViewPopulator::OnLayerRadio(InteriorTypeCategory category) {
    // Until the reveal, all categories are hidden, so a tap is ignored and the saved selection
    // stays as it was.
    if (isOpeningOrClosing)
        return;
    // Kept because the old category has to be updated, too, once `selectedCategory` has changed.
    // If A is selected, tapping B fades A out and B in; tapping B again selects None and fades B
    // out.
    const InteriorTypeCategory previousCategory = selectedCategory;
    selectedCategory = category == previousCategory ? InteriorTypeCategory::None : category;
    PreferenceStore::Instance().SetMinimapSelectedInteriorCategory(static_cast<int>(selectedCategory));
    WriteCategoryToggles();
    UpdateCategoryLayers(previousCategory, /*animated=*/true);
    UpdateCategoryLayers(selectedCategory, /*animated=*/true);
}

bool MinimapNavigationViewPopulator::IsHidden(InteriorTypeCategory category) const {
    return isOpeningOrClosing || category != selectedCategory;
}

void MinimapNavigationViewPopulator::WriteCategoryToggles() {
    // As with the marker layers, true means hidden, so after the reveal the selected category is
    // the one whose value is false.
    for (const InteriorTypeCategory category : EnumValues<InteriorTypeCategory>())
        widgetData["is_" + NameOf(category) + "_toggled"] = IsHidden(category);
    SetDirty();
}

void MinimapNavigationViewPopulator::UpdateCategoryLayers(InteriorTypeCategory category, bool animated) {
    if (!realmSceneController)
        return;
    for (const auto& [corner, layers] : realmSceneController->instantiatedMinimapToggleLayers)
        SetLayerHidden(layers.Get(static_cast<int>(category)), IsHidden(category), animated);
}

void MinimapNavigationViewPopulator::OnCategoryLayersPlaced(
    const Dictionary<RealmCoordinate, RealmSceneController::MinimapLayers>& changes) {
    // Only the keys of `changes` matter. The layers are looked up again in the controller's
    // dictionary, so that the current ones are updated, whatever `changes` holds for that corner.
    for (const auto& [corner, previousLayers] : changes) {
        for (const auto& [category, layer] : realmSceneController->instantiatedMinimapToggleLayers.Get(corner))
            SetLayerHidden(layer, IsHidden(static_cast<InteriorTypeCategory>(category)), /*animated=*/false);
    }
}

void MinimapNavigationViewPopulator::SetLayerHidden(const Handle<CanvasGroup>& layer, bool isHidden,
                                                    bool animated) const {
    if (!layer)
        return;
    // Stops an earlier fade of this layer, which would otherwise keep changing the alpha and
    // compete with the new request.
    Tweens::KillAllOf(*layer);
    const float alpha = isHidden ? 0 : 1;
    const auto setTappable = [layer](bool isTappable) {
        layer->SetInteractable(isTappable);
        layer->SetBlocksRaycasts(isTappable);
    };
    // A fading layer takes no taps in either direction. A layer shown with animation becomes
    // tappable in `OnComplete`, one shown without animation is tappable at once, and a hidden one
    // stays untappable.
    setTappable(!isHidden && !animated);
    if (!animated)
        return layer->SetAlpha(alpha);
    Tweens::Fade(*layer, alpha, toggleLayerFadeDuration)
        .WithEase(Ease::InOutQuart)
        .WithId(fadeId)
        .OnComplete({layer, [=] { setTappable(!isHidden); }});
}

void MinimapNavigationViewPopulator::Describe(Fields<MinimapNavigationViewPopulator>& fields) {
    using Self = MinimapNavigationViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("logo", &Self::logoFader)
        .Add("cityNumberLabel", &Self::cityNumberLabelFormat)
        .Add("toggleLayerFadeDuration", &Self::toggleLayerFadeDuration)
        .Add("transitionFadeDelay", &Self::transitionFadeDelay)
        .Add("transitionFadeInDuration", &Self::transitionFadeInDuration);
}

const Registration minimapNavigationViewPopulator([](TypeRegistry& types) {
    types.Add<MinimapNavigationViewPopulator>();
});

} // namespace Pellory
