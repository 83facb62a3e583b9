#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct UserHero;

/// Caches the hired heroes and the heroes who have a room. Each cache is rebuilt when it is next used after a change.
class HeroStoreUtils {
public:
    /// Only includes heroes whose type is valid.
    static const Dictionary<int, Ref<UserHero>>& GetHiredHeroes();
    static std::vector<int> GetHiredHeroTypes() { return GetHiredHeroes().Keys(); }

    /// Sorted by the land ids of their rooms.
    static std::vector<int> GetPostedHeroTypes();
    static std::optional<int> GetHeroTypeInPost(int postId);
};

} // namespace Pellory
