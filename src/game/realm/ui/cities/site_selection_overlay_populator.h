#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class ConflictType : int32_t;
struct Site;

/// Base of the menus of what the player can do about a place in the city. They follow the place wherever it moves, for
/// as long as it has the same owner.
class SiteSelectionOverlayPopulator : public ClosingViewPopulator {
public:
    /// The action runs once the view has closed.
    static ValueList BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed = {});

    static void Describe(Fields<SiteSelectionOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    virtual void OnCheckoutClicked() = 0;
    virtual void UpdateTargetName() = 0;
    virtual void OnCauseDramaClicked() = 0;
    virtual void OnGroupDramaClicked() = 0;

    void PresentMarchSelection(std::optional<ConflictType> conflictType, Intent intent) const;
    void ShowRallyLockedAlert() const;

    /// As the store had it last. Null only in preview mode.
    Ref<Site> targetSite;

private:
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);

    ViewLayerPair marchSelectionViewLayerPair;
    ViewLayerPair researchListViewLayerPair;
};

} // namespace Pellory
