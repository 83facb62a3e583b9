/*
 * Declares a view that takes a hero type as its single argument, stores it in `RuntimeSetup` and
 * uses it when the view is populated.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct RazezeDetailData;

/// Raises a hero's rank, and with it one talent, in a view of its own.
class HeroUpgradeRankViewPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(int heroType) { return {heroType}; }

    static void Describe(Fields<HeroUpgradeRankViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    // Must read the same single value that `BuildArgs` packs.
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, heroType); }
    void StartRuntimePopulating() override;

private:
    void Refill();

    Ref<RazezeDetailData> detail;
    // This text and the next two are defaults. In the formats, the numbered placeholders must
    // survive any rewording, because the values are inserted there.
    LocalizedString unlockInfoFormat = "razeze star level {0}";
    LocalizedString skillUpgradeSuccessMessageFormat = "{0} upgraded to level {1}";
    LocalizedString noSkillsToUpgradeErrorMessage = "No more talents to rank up!";

    int heroType = 0;
};

} // namespace Pellory
