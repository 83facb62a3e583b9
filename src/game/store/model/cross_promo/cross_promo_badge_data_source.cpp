/*
 * Shows a badge of 1 while the newest promotion id is larger than the last viewed one and the
 * realm step is unfolded, and recomputes it when any of these inputs changes.
 */
#include "game/store/model/cross_promo/cross_promo_badge_data_source.h"

#include "engine/data/type_registry.h"
#include "game/common/records/unfolding.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"

namespace Pellory {

// `Observe` uses `Instance()` on the cross-promotion store, so both stores must exist first.
bool CrossPromoBadgeDataSource::CanObserve() const {
    return CrossPromoStore::TryInstance() && UnfoldingStore::TryInstance();
}

void CrossPromoBadgeDataSource::Observe() {
    Watch(CrossPromoStore::Instance().lastCrossPromoId, CrossPromoStore::Instance().lastCrossPromoIdViewed);
    WatchUnfolding(UnfoldingStep::REALM);
}

void CrossPromoBadgeDataSource::UpdateBadgeCount() {
    const CrossPromoStore& store = CrossPromoStore::Instance();
    // With 7 viewed and 9 newest the badge shows 1, not 2, because ids are compared and not
    // counted.
    const bool hasNews = store.lastCrossPromoIdViewed.Val() < store.lastCrossPromoId.Val();
    SetCount(hasNews && UnfoldingService::IsUnfolded(UnfoldingStep::REALM) ? 1 : 0);
}

const Registration crossPromoBadgeDataSource([](TypeRegistry& types) { types.Add<CrossPromoBadgeDataSource>(); });

} // namespace Pellory
