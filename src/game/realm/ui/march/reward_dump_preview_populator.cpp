/*
 * Fills the preview of a fund and starts an outing to it. The base class calls Refill when the
 * view starts and again after store changes, and each run rebuilds the place, the fund's details
 * and the travel state in widgetData from the current targetSite. A tap on the button goes the
 * other way: OnDumpClicked hands over to the march selection of the base class with the DUMPING
 * intent.
 */
#include "engine/data/type_registry.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/realm/ui/march/site_widget_data.h"

namespace Pellory {
namespace {

/// Shows a fund: its purpose, how much the fund can still take, and whether heroes are on the way there.
class RewardDumpPreviewPopulator final : public SitePreviewPopulator {
protected:
    void AddCallbacks() override;
    void Refill() override;

private:
    void PopulateDefinition(const RewardDump& dump);
    void PopulateMarches();
    void OnDumpClicked();
};

} // namespace

void RewardDumpPreviewPopulator::AddCallbacks() {
    AddCallback("on_dump", &RewardDumpPreviewPopulator::OnDumpClicked);
}

void RewardDumpPreviewPopulator::Refill() {
    SiteWidgetData::PopulatePlace(widgetData, *targetSite);
    const Ref<RewardDump> dump = targetSite->GetRewardDump();
    // A site without a fund record gets a default-constructed one, so the same keys are still
    // written and no texts of an earlier fund stay behind.
    PopulateDefinition(dump ? *dump : RewardDump());
    PopulateMarches();
}

void RewardDumpPreviewPopulator::PopulateDefinition(const RewardDump& dump) {
    // Both amounts become floats before the division below, since 250 / 1000 in integers would
    // give 0.
    const auto remaining = static_cast<float>(targetSite->RemainingAmount()),
               capacity = static_cast<float>(dump.capacity);
    widgetData["name_text"] = dump.name;
    widgetData["description_text"] = dump.description;
    widgetData["level_text"] = dump.level;
    widgetData["banner_address"] = dump.displayedPreviewBannerAsset;
    widgetData["dump_image"] = SiteWidgetData::RewardIcon(dump.rewardType, dump.rewardId);
    widgetData["dump_params"] = SiteWidgetData::RewardDetailParams(dump.rewardType, dump.rewardId);
    widgetData["remaining_capacity_amount"] = remaining;
    widgetData["capacity_amount"] = capacity;
    // This is the share still open, so it shrinks as the fund fills: 250 left of 1000 gives 0.25.
    // A capacity of zero gives 0 instead of a division by zero.
    widgetData["capacity_progress"] = capacity > 0 ? remaining / capacity : 0.0F;
    widgetData["has_rewards"] = !dump.rewardDescriptions.empty();
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(dump.rewardDescriptions);
}

void RewardDumpPreviewPopulator::PopulateMarches() {
    Ref<March> myMarch;
    bool isOtherMarching = false;
    for (const Ref<March>& march : RealmService::GetMarchesToSite(targetSite->Key())) {
        // Only marches still under way count here, so one that has arrived sets neither flag.
        if (march->AtDestinationXY())
            continue;
        if (march->OwnedByMe())
            myMarch = march;
        else
            isOtherMarching = true;
    }
    widgetData["is_other_marching"] = isOtherMarching;
    widgetData["am_i_marching"] = myMarch != nullptr;
    if (const Ref<HeroTier> hero = myMarch ? myMarch->PrimaryHeroTier() : nullptr) {
        widgetData["my_razeze_name"] = hero->name;
        widgetData["my_razeze_image"] = hero->displayedAsset;
    }
    // Written even without a march, with a null tracker, so that the timer of an earlier refill is
    // replaced.
    widgetData["my_march_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        myMarch ? MarchExtension::GetActivityOrMarchTimerTracker(*myMarch) : nullptr);
}

void RewardDumpPreviewPopulator::OnDumpClicked() {
    // The order matters: with designer data the hero check is skipped and the selection opens
    // directly.
    if (useDesignerData || UIHeroService::ValidateSendableHeroesAvailable())
        PresentMarchSelection(/*conflictType=*/{}, Intent::DUMPING);
}

// The class sits in an unnamed namespace, so other source files can't name it and depend on this
// registration.
const Registration rewardDumpPreviewPopulator([](TypeRegistry& types) { types.Add<RewardDumpPreviewPopulator>(); });

} // namespace Pellory
