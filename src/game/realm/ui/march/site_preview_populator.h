#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class ConflictType : int32_t;
struct March;
struct Site;

/// Base of the views that show a site before the player sends a hero there. Such a view closes by itself when the site
/// disappears.
class SitePreviewPopulator : public ClosingViewPopulator {
public:
    /// Builds the arguments of the view. `onDismissed` runs once the view has closed.
    static ListRef BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed = {});

    static void Describe(Fields<SitePreviewPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    /// Fills `widgetData`. Runs when the view appears, and after changes of the site, its marches or its activities.
    virtual void Refill() = 0;

    void PresentMarchSelection(std::optional<ConflictType> conflictType, Intent intent,
                               const Ref<March>& targetMarch = nullptr) const;

    /// The latest record of the site from the store. Null in a preview of the view.
    Ref<Site> targetSite;

private:
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);

    ViewLayerPair marchSelectViewLayerPair;
};

} // namespace Pellory
