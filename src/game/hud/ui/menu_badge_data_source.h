#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// For the button of a menu: counts what the red badges of its entries count. These may be hidden.
class MenuBadgeDataSource final : public AbstractBadgeDataSource, public IBadgeDataConsumer {
public:
    static void Describe(Fields<MenuBadgeDataSource>& fields);

    void StopObserving() override;
    void OnDriverUpdate() override { UpdateBadgeCount(); }

private:
    void Observe() override;
    void UpdateBadgeCount() override;

    Handle<SceneNode> entries;
    std::vector<Handle<AbstractBadgeDataSource>> sources;
};

} // namespace Pellory
