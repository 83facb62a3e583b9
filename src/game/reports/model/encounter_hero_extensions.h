#pragma once

#include "game/reports/model/encounter_participant.h"

namespace Pellory {

struct Hero;
struct HeroTier;
struct PveHero;

/// How a report shows one hero. One that the tables lack has no name and the default pictures.
class EncounterHeroExtensions {
public:
    /// These three are null when the tables lack the record.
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

    /// By the tables, without equipment or any other bonus from outside the hero.
    static int GetStat(const EncounterHero& hero, const std::string& statName);
    /// The sum of the stats that it fought with.
    static int64_t GetHeroPowerRating(const EncounterHero& hero);
};

} // namespace Pellory
