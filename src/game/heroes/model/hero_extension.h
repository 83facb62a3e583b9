#pragma once

#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EquipmentSlotItemView;
struct Hero;
struct HeroHealCost;
struct HeroTier;

/// Values derived from a hero type's record in the tables.
class HeroExtension {
public:
    static constexpr const char* STYLE_KEY_PIN = "pin_asset";
    static constexpr const char* STYLE_KEY_INTERIOR_CHARACTER = "interior_character_asset";
    static constexpr const char* STYLE_KEY_REWARD_CHARACTER = "reward_character_asset";
    static constexpr const char* STYLE_KEY_SHARD_ADDRESS = "shard_address";
    static constexpr const char* STYLE_KEY_HALF = "half_asset";
    /// The spelling mistake comes from the server.
    static constexpr const char* STYLE_KEY_BACKGROUND_ADDRESS = "background_adddress";

    /// Returns the record of the hero type. If the tables lack it, this logs an error, unlike
    /// `HeroService::GetHeroTechTree`.
    static Ref<Hero> GetHero(int heroType);

    /// `GetName`, `GetAvatar` and `GetDisplayAsset` return the values of the hero's first tier. They return an empty
    /// text if the hero has no tiers.
    static std::string GetName(const Hero& hero);
    static std::string GetAvatar(const Hero& hero);
    static std::string GetDisplayAsset(const Hero& hero);

    static std::string GetPinAsset(const Hero& hero);
    /// Returns the address of the hero's pin, which is a small picture. If `hero` is null or has no pin, returns the
    /// address of a default picture.
    static std::string GetPinOrDefault(const Ref<Hero>& hero);
    static std::string GetHalfAsset(const Hero& hero);
    static std::string GetBackgroundAsset(const Hero& hero);
    static std::optional<std::string> GetRewardCharacterAsset(const Hero& hero);
    static std::optional<std::string> GetInteriorCharacterAsset(const Hero& hero);
    static std::optional<std::string> GetShardAddress(const Hero& hero);

    /// Returns the hero type's highest active tier, or null if it has none.
    static Ref<HeroTier> GetMaxTier(const Hero& hero);
    /// Returns what it costs to heal 10,000 health points of the hero, or null if healing is free. Leaves out costs
    /// that are marked as inactive in the tables.
    static std::optional<std::vector<Ref<HeroHealCost>>> GetHeroHealCosts(const Hero& hero);
    static const Dictionary<std::string, Ref<EquipmentSlotItemView>>& GetEquipmentSlotGroup(const Hero& hero);

    /// Returns the hero's tags, as the context for attribute queries about the hero.
    static DictionaryRef GetHeroTagsContext(const Hero& hero);

    /// Compares by rarity, then by name, then by hero type.
    static int CompareTo(const Hero& hero, const Hero& other);
};

} // namespace Pellory
