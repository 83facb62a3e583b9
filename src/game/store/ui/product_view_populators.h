#pragma once

#include "game/store/ui/products_view_populator_base.h"

namespace Pellory {

struct RewardDescription;

/// For a product with one reward: an item, an avatar, or a perk with its attributes.
class SingleItemProductViewPopulator final : public ProductsViewPopulatorBase {
protected:
    void PopulateRewards() override;

private:
    void PopulateAvatar();
    void PopulateAttributes(const RewardDescription& perk);
};

/// For a product with several rewards.
class MultiItemProductViewPopulator final : public ProductsViewPopulatorBase {
protected:
    void PopulateRewards() override;
};

/// For a product with a hero, who is shown as they would join.
class RazezeItemProductViewPopulator final : public ProductsViewPopulatorBase {
public:
    static void Describe(Fields<RazezeItemProductViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void PopulateRewards() override;

private:
    std::string abilityDetailView;
};

} // namespace Pellory
