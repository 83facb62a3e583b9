#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class ConflictType : int32_t;
struct Site;

/// Base of the menus that show what the player can do at a site. The menu follows changes of the site, but ignores them
/// if the site has got another owner.
class SiteSelectionOverlayPopulator : public ClosingViewPopulator {
public:
    /// Builds the arguments of the menu. `onDismissed` runs when the view has closed.
    static ListRef BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed = {});

    static void Describe(Fields<SiteSelectionOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    virtual void OnCheckoutClicked() = 0;
    virtual void UpdateTargetName() = 0;
    virtual void OnCauseDramaClicked() = 0;
    virtual void OnGroupDramaClicked() = 0;

    void PresentMarchSelection(std::optional<ConflictType> conflictType, Intent intent) const;
    void ShowRallyLockedAlert() const;

    /// The site that the menu is about. Null in a preview of the view.
    Ref<Site> targetSite;

private:
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);

    ViewLayerPair marchSelectionViewLayerPair;
    ViewLayerPair researchListViewLayerPair;
};

} // namespace Pellory
