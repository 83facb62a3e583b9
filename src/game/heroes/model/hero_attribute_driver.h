#pragma once

#include "game/common/attributes/attribute_driver.h"
#include "game/heroes/model/hero_store.h"

namespace Pellory {

/// Writes what each hero's tier, level, skills, relics and rank grant, as sources whose id is the hero type.
/// A hero is followed from when it is first seen hired.
class HeroAttributeDriver : public AttributeDriver<HeroStore> {
public:
    explicit HeroAttributeDriver(HeroStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void UpdateAttributes(const Dictionary<int, Ref<UserHero>>& oldHeroes);
    void WriteSources() override;
    void WriteHero(int heroType);

    /// The types of the sources that were last written, for each hero that is followed.
    Dictionary<int, std::vector<AttributeSourceType>> observedHeroes;
};

} // namespace Pellory
