#pragma once

#include "game/realm/ui/march/site_preview_populator.h"

namespace Pellory {

struct RewardDump;

/// A fund that players give to: what it is for, how much it still takes, and who is on the way there.
class RewardDumpPreviewPopulator final : public SitePreviewPopulator {
protected:
    void AddCallbacks() override;
    void Refill() override;

private:
    void PopulateDefinition(const RewardDump& dump);
    void PopulateMarches();
    void OnDumpClicked();
};

} // namespace Pellory
