#include "game/account/model/helpshift_badge_data_source.h"

#include "game/account/model/helpshift_manager.h"
#include "runtime/numeric.h"

namespace Pellory {

bool HelpshiftBadgeDataSource::CanObserve() const {
    return HelpshiftManager::TryInstance() != nullptr;
}

void HelpshiftBadgeDataSource::Observe() {
    Watch(HelpshiftManager::Instance().observableUnreadMessageCount);
}

void HelpshiftBadgeDataSource::UpdateBadgeCount() {
    SetCount(SaturatingCast<int>(HelpshiftManager::Instance().observableUnreadMessageCount.Val()));
}

} // namespace Pellory
