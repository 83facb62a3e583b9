#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct UserHero;

/// Two views of the hero store, rebuilt on their first use after a committed change or new tables.
class HeroStoreUtils {
public:
    /// Those of a valid type.
    static const Dictionary<int, Ref<UserHero>>& GetHiredHeroes();
    static std::vector<int> GetHiredHeroTypes() { return GetHiredHeroes().Keys(); }

    /// In the order of their posts' ids.
    static std::vector<int> GetPostedHeroTypes();
    static std::optional<int> GetHeroTypeInPost(int postId);
};

} // namespace Pellory
