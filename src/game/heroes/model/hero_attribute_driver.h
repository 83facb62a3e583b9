#pragma once

#include "game/common/attributes/attribute_driver.h"
#include "game/heroes/model/hero_store.h"

namespace Pellory {

/// Provides the attributes that each hero's tier, level, skills, relics and rank grant, as attribute sources whose id
/// is the hero type. A hero has no sources before being hired for the first time.
class HeroAttributeDriver : public AttributeDriver<HeroStore> {
public:
    explicit HeroAttributeDriver(HeroStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void UpdateAttributes(const Dictionary<int, Ref<UserHero>>& oldHeroes);
    void WriteSources() override;
    void WriteHero(int heroType);

    /// The source types that were last written for each hero type.
    Dictionary<int, std::vector<AttributeSourceType>> observedHeroes;
};

} // namespace Pellory
