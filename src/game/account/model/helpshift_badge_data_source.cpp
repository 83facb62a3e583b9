/*
 * Mirrors the unread count of `HelpshiftManager` in a badge. `Observe` and `UpdateBadgeCount` use
 * `Instance()`, so they rely on `CanObserve` having found a manager first.
 */
#include "engine/data/type_registry.h"
#include "game/account/model/helpshift_manager.h"
#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Counts the messages from the help desk that the player hasn't read.
class HelpshiftBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace

bool HelpshiftBadgeDataSource::CanObserve() const {
    return HelpshiftManager::TryInstance() != nullptr;
}

void HelpshiftBadgeDataSource::Observe() {
    Watch(HelpshiftManager::Instance().observableUnreadMessageCount);
}

void HelpshiftBadgeDataSource::UpdateBadgeCount() {
    // The manager counts in 64 bits and the badge in `int`. A count of 3,000,000,000 becomes
    // 2,147,483,647 instead of wrapping round to a negative number.
    SetCount(SaturatingCast<int>(HelpshiftManager::Instance().observableUnreadMessageCount.Val()));
}

const Registration helpshiftBadgeDataSource([](TypeRegistry& types) { types.Add<HelpshiftBadgeDataSource>(); });

} // namespace Pellory
