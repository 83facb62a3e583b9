#pragma once

#include "observation/observation_set.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// A button of the main menu: it opens one view, once its feature has unfolded.
class MainMenuOverlayButtonChildPopulator : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<MainMenuOverlayButtonChildPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    /// Runs only when the feature has unfolded.
    virtual void PresentView();

private:
    void OnUnfoldingUpdate();
    void OnView();
    bool DisplayViewIfCannotView() const;

    /// Empty for a button that always works.
    std::string unfoldingStep;
    /// Takes precedence.
    Ref<ViewLayerPairAsset> viewPairAsset;
    std::optional<ViewLayerPair> viewPair;
};

/// Opens the player's own group, if there is one.
class MainMenuOverlayGroupButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
public:
    static void Describe(Fields<MainMenuOverlayGroupButtonChildPopulator>& fields);

private:
    void PresentView() override;

    ViewLayerPair inGroupViewPair;
};

/// Leads a player whose account is linked to the settings, which say so.
class AccountButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
public:
    static void Describe(Fields<AccountButtonChildPopulator>& fields);

private:
    void PresentView() override;

    ViewLayerPair linkedViewPair;
    bool isAsking = false;
};

/// Also shows for how long the city may not raise a shield.
class SecurityButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void OnUserCityUpdate();
    void UpdateAndObserveShieldPreventionTimer();

    ObservationSet timerObservation;
};

} // namespace Pellory
