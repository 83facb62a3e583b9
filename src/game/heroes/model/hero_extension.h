#pragma once

#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EquipmentSlotItemView;
struct Hero;
struct HeroHealCost;
struct HeroTier;

/// What follows from a hero type's catalogue record.
class HeroExtension {
public:
    static constexpr const char* STYLE_KEY_PIN = "pin_asset";
    static constexpr const char* STYLE_KEY_INTERIOR_CHARACTER = "interior_character_asset";
    static constexpr const char* STYLE_KEY_REWARD_CHARACTER = "reward_character_asset";
    static constexpr const char* STYLE_KEY_SHARD_ADDRESS = "shard_address";
    static constexpr const char* STYLE_KEY_HALF = "half_asset";
    /// Misspelt as the server sends it.
    static constexpr const char* STYLE_KEY_BACKGROUND_ADDRESS = "background_adddress";

    /// Logs an error for a type that the catalogue lacks; `HeroService::GetHeroTechTree` does not.
    static Ref<Hero> GetHero(int heroType);

    /// These three are its first tier's, and empty without one.
    static std::string GetName(const Hero& hero);
    static std::string GetAvatar(const Hero& hero);
    static std::string GetDisplayAsset(const Hero& hero);

    static std::string GetPinAsset(const Hero& hero);
    /// The picture that stands for any hero, when there is none or they have no pin.
    static std::string GetPinOrDefault(const Ref<Hero>& hero);
    static std::string GetHalfAsset(const Hero& hero);
    static std::string GetBackgroundAsset(const Hero& hero);
    static std::optional<std::string> GetRewardCharacterAsset(const Hero& hero);
    static std::optional<std::string> GetInteriorCharacterAsset(const Hero& hero);
    static std::optional<std::string> GetShardAddress(const Hero& hero);

    /// The highest that is active, or null.
    static Ref<HeroTier> GetMaxTier(const Hero& hero);
    /// The active ones; nothing for a hero who heals for free.
    static std::optional<std::vector<Ref<HeroHealCost>>> GetHeroHealCosts(const Hero& hero);
    static const Dictionary<std::string, Ref<EquipmentSlotItemView>>& GetEquipmentSlotGroup(const Hero& hero);

    /// The context of attribute queries about this hero.
    static ValueDictionary GetHeroTagsContext(const Hero& hero);

    /// The catalogue order: by rarity, then name, then type.
    static int CompareTo(const Hero& hero, const Hero& other);
};

} // namespace Pellory
