#pragma once

#include "game/common/attributes/attribute_driver.h"
#include "game/heroes/model/hero_store.h"

namespace Pellory {

/// Updates the `AttributeStore` with the attributes that each hero's tier, level, skills, relics and rank grant.
/// Ignores heroes whom the player doesn't own yet.
class HeroAttributeDriver : public AttributeDriver<HeroStore> {
public:
    explicit HeroAttributeDriver(HeroStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void UpdateAttributes(const Dictionary<int, Ref<UserHero>>& previousHeroes);
    void WriteSources() override;
    void WriteHero(int heroType);

    /// Maps each hero type to the types of the attribute sources that this class has last written into the
    /// `AttributeStore` for the hero.
    Dictionary<int, std::vector<AttributeSourceType>> writtenSourceTypesByHero;
};

} // namespace Pellory
