#pragma once

#include "game/reports/model/encounter_participant.h"

namespace Pellory {

struct Hero;
struct HeroTier;
struct PveHero;

/// Returns the data that reports show about one hero. A hero who is missing in the tables has no name, and gets the
/// default pictures.
class EncounterHeroExtensions {
public:
    /// This and the next two functions return null if the tables lack the record.
    static Ref<Hero> GetHero(const EncounterHero& hero);
    static Ref<PveHero> GetPveHero(const EncounterHero& hero);
    static Ref<HeroTier> GetHeroTier(const EncounterHero& hero);
    static bool IsPveHero(const EncounterHero& hero);

    static std::optional<std::string> GetName(const EncounterHero& hero);
    static std::string GetDisplayedAsset(const EncounterHero& hero);
    static std::string GetAvatarAsset(const EncounterHero& hero);
    static int GetDisplayTier(const EncounterHero& hero);
    static int GetDisplayLevel(const EncounterHero& hero);
    static int GetRarity(const EncounterHero& hero);

    /// Computes the stat from the tables, without equipment. For a player's hero, adds bonuses such as those of skills.
    /// The bonuses are always those of the logged-in player's hero of this type, even if the report is about another
    /// player's hero.
    static int GetStat(const EncounterHero& hero, const std::string& statName);
    /// Returns the sum of all stats that the report gives for the hero.
    static int64_t GetHeroPowerRating(const EncounterHero& hero);
};

} // namespace Pellory
