/*
 * Declares a site preview that leaves opening, watching and closing to SitePreviewPopulator and
 * supplies its own setup, refill and button handlers. It adds what a site with opponents needs: a
 * position among several heroes, an intent for the outing, and two further views for power and
 * rewards.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "ui/utility/looper.h"

namespace Pellory {

struct WorldPve;
struct WorldPveHero;

/// A rival, or somebody to work with: who is there, how strong they are, and what they are worth.
class PvePreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<PvePreviewPopulator>& fields);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ValueList& args) override;
    void Refill() override;

private:
    void PopulateDefinition(const WorldPve& pve);
    void PopulateCurrentHero();
    void PopulateMarches();
    void PopulateCostButton(const Ref<WorldPve>& pve);

    void MoveNextHero();
    void MovePrevHero();
    void OnPveActionClicked();
    void OnPowerBreakdownClicked(const ValueList& args);
    void OnRewardDetail();

    ViewLayerPair heroPowerBreakdown;
    ViewLayerPair collabRewardDetailPair;
    LocalizedString adversarialButtonText;
    LocalizedString collaborativeButtonText;

    Intent intent = Intent::SOLO_PVE;
    // Holds no looper until one is assigned, so stepping to another hero needs a check first.
    std::optional<Looper<Ref<WorldPveHero>>> shallowHeroLooper;
};

} // namespace Pellory
