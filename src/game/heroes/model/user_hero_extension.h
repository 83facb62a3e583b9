#pragma once

#include "runtime/ref.h"

#include <optional>

namespace Pellory {

struct UserHero;

/// What follows from the player's record of a hero.
class UserHeroExtension {
public:
    enum class Sort { DEFAULT, HERO_TYPE, HERO_TIER, HERO_LEVEL };
    enum class ProgressionType { HERO_RANK, HERO_TIER, HERO_LEVEL };
    /// Lower is the better candidate.
    enum class MarchSelectionPriority { IDLING_AT_TARGET_SITE, IDLING, AT_HOME, CANNOT_SEND };

    static constexpr const char* DEFAULT_ROOMY_THUMBNAIL = "Core/Razeze/Default/Razeze_Thumbnail_Default";
    static constexpr const char* DEFAULT_ROOMY_FULL = "Core/Razeze/Default/Razeze_Full_Default";
    static constexpr const char* DEFAULT_ROOMY_SHARD = "Core/Razeze/Default/Razeze_Shard_Default";
    static constexpr const char* DEFAULT_RAZEZE_PIN = DEFAULT_ROOMY_THUMBNAIL;

    /// Experience gathered since the level began.
    static int64_t GetExperienceProgress(const UserHero& hero);
    static std::optional<int64_t> GetExperienceSpanForCurrentLevel(const UserHero& hero);
    /// From 0 to 1; 0 at the level cap.
    static float GetExperienceProgressPercentage(const UserHero& hero);

    static int GetShardsAtCurrentRank(const UserHero& hero);

    static bool IsRelicSlotFilled(const UserHero& hero, int slotId);
    static bool HasRelicToEquipOrCraft(const UserHero&) { return false; }

    /// All three are false for a hero who is not hired.
    static bool IsHome(const UserHero& hero);
    static bool IsAway(const UserHero& hero);
    static bool IsPosted(const UserHero& hero);

    /// The hero as it would be after an upgrade, for previews.
    static Ref<UserHero> CopyWithOffset(const UserHero& hero, int tierOffset, int rankOffset, int levelOffset);

    static int CompareByHeroType(const UserHero& first, const UserHero& second);
    static int CompareByHeroLevel(const UserHero& first, const UserHero& second);
    static int CompareByHeroTier(const UserHero& first, const UserHero& second);
};

} // namespace Pellory
