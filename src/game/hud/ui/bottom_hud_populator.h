#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "observation/observation_set.h"
#include "runtime/enum_names.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The entries of the toolbar.
NAMED_ENUM(ToolBarItem, STORE = 0, REALM = 1, HOME = 2, ROOMY = 3, MENU = 4, MULTISITE = 5);

/// The toolbar at the bottom of the home, the city and the interiors of buildings, with the buttons above it.
class BottomHudPopulator final : public ViewWidgetPopulator {
public:
    static constexpr int MAX_MARCH_DISPLAY_COUNT = 3;
    /// The key in the user's preferences for the first march that ever attacked the player. Only the warning of this
    /// attack has a caption.
    static constexpr const char* KEY_FIRST_ATTACK_WARNING_MARCH_KEY = "bottom_hud_first_attack_warning_march_key";

    static void Describe(Fields<BottomHudPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void ShowChat(bool isShown);
    void OnStoreClicked();
    static void OnRealmClicked();
    static void OnBackToHomeSiteClicked();

    void OnConnectivityUpdate();
    void OnSceneChanged();
    void StartHomeSceneLayerObservation();
    void OnHomeSceneLayerChanged();
    void OnThingsThatCanAffectMarchViewUpdate();
    void OnGroupHelpRequestsUpdate();
    void OnUnfoldingsUpdate();
    void OnHighlightedPromoUpdate();

    void SetWidgetData(std::string_view key, Value value);

    ViewLayerPair storeView;
    ViewLayerPair chatView;
    ViewLayerPair attackWarningView;
    ViewLayerPair timerMenuView;
    ViewLayerPair marchOverlayView;
    ViewLayerPair mainMenuView;
    ViewLayerPair timerHelpView;

    /// The portraits of the first `MAX_MARCH_DISPLAY_COUNT` marches.
    ListRef marchItems;
    ObservationSet homeLayerObservation;
};

} // namespace Pellory
