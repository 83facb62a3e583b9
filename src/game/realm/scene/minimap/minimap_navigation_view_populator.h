#pragma once

#include "engine/tween/tween.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/scene/minimap/interior_type_category.h"
#include "game/realm/scene/realm_scene_controller.h"

namespace Engine {
class CanvasGroup;
}

namespace Pellory {

/// The layers of the minimap that a player can switch off.
enum class MinimapToggleFlags { Zone = 2, March = 4, Group = 8 };

/// The minimap's controls: what lies over the picture of the city, and which kind of building is marked. Both choices
/// are remembered. Closing it, in whatever way, leads back from the minimap.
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

    void ShowLayers(bool animated);
    void OnLayerToggle(MinimapToggleFlags flag);

    /// Choosing the same again clears the choice.
    void OnLayerRadio(InteriorTypeCategory category);
    bool IsHidden(InteriorTypeCategory category) const;
    void WriteCategories();
    void ShowCategory(InteriorTypeCategory category, bool animated);
    /// Pictures that have come show what the others do.
    void OnPicturesPlaced(const Dictionary<RealmCoordinate, RealmSceneController::MinimapLayers>& changes);

    void Show(const Handle<CanvasGroup>& group, bool isHidden, bool animated) const;

    Handle<CanvasGroup> logoFader;
    LocalizedString cityNumberLabelFormat = "City: {0}";
    float toggleLayerFadeDuration = 0.3f;
    float transitionFadeDelay = 1.5f;
    float transitionFadeInDuration = 0.5f;

    Handle<RealmSceneController> realmSceneController;
    Tween logoTween;
    Tween revealTween;
    /// A set bit hides its layer.
    int toggleFlags = 0;
    InteriorTypeCategory selectedCategory = InteriorTypeCategory::None;
    /// While the camera is on its way up.
    bool allCategoriesHidden = true;
};

} // namespace Pellory
