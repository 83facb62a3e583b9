#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class ConflictType : int32_t;
struct March;
struct Site;

/// Base of the views that show one site of the city before the player sends anyone there. They close by themselves when
/// the site is gone.
class SitePreviewPopulator : public ClosingViewPopulator {
public:
    /// The action runs once the view has closed.
    static ValueList BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed = {});

    static void Describe(Fields<SitePreviewPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    /// Keeps the view filled with what the site is and what happens there.
    virtual void Refill() = 0;

    void PresentMarchSelection(std::optional<ConflictType> conflictType, Intent intent,
                               const Ref<March>& targetMarch = nullptr) const;

    /// As the store had it last. Null only in preview mode.
    Ref<Site> targetSite;

private:
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);

    ViewLayerPair marchSelectViewLayerPair;
};

} // namespace Pellory
