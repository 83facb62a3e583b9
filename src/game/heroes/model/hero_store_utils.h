#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct UserHero;

/// Caches which heroes the player owns, and which of them have a room. Each cache is rebuilt when it is next used after
/// a change.
class HeroStoreUtils {
public:
    /// Returns the player's own heroes, except those whose type is invalid; see `HeroService::IsHeroTypeValid`. The
    /// keys are hero types.
    static const Dictionary<int, Ref<UserHero>>& GetHiredHeroes();
    static std::vector<int> GetHiredHeroTypes() { return GetHiredHeroes().Keys(); }

    /// Returns the types of the heroes who have a room, sorted by the land ids of their rooms.
    static std::vector<int> GetPostedHeroTypes();
    static std::optional<int> GetHeroTypeInPost(int postId);
};

} // namespace Pellory
