#pragma once

#include "game/common/records/timer_type.h"
#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

struct TeleportType {
    static constexpr int GENERIC = 1;
    static constexpr int CLAN = 2;
    static constexpr int RING = 4;
};

/// Flags that say whether an item for moving the home needs a target that the player chooses. They can be combined.
struct TeleportTargetType {
    static constexpr int TARGETED = 1;
    static constexpr int UNTARGETED = 2;
};

NAMED_ENUM(CounterUnitType, Consumable = 1, Avatar = 2, Relic = 3, Rename = 4, Decor = 21, DecorAttachment = 22,
           HeroExperienceItem = 101, Energy = 102, SpeedupToken = 103, ResourceToken = 104, PointsToken = 105,
           Shield = 106, Teleport = 107, RealmTransfer = 108, BlueprintBox = 109, BlueprintShard = 110,
           BlueprintInk = 111, HeroTierItem = 200, RaidEnergy = 1001, MiniGameItem = 20000);

/// The record of an item in the tables. Some types of items are read as one of the subclasses.
struct CounterUnit : SharedRecord {
    using Type = CounterUnitType;

    int id = 0;
    std::optional<int> baseId;
    Type type{};
    int sortType = 0;
    std::string name;
    std::string description;
    std::string assetName;
    std::string foregroundAsset;
    std::string backgroundAsset;
    Dictionary<std::string, std::string> displayProperties;
    int cost = 0;
    /// The price in points. If it is less than 1, the item isn't for sale.
    int pointsCost = 0;
    int rarity = 1;
    std::optional<int> lifetime;
    std::optional<int64_t> maxCount;
    std::optional<int> activateCount;
    /// The category in which the inventory lists the item. Null if the inventory doesn't list it.
    std::optional<int> inventoryCategoryId;
    /// The value of a single item. Depending on the item's type, this is a time in seconds, an amount of a resource or
    /// of energy, or hero experience.
    std::optional<float> value;
    /// Whether the item is left out where rewards are shown.
    bool invisible = false;
    bool isGiftable = false;
    bool active = false;
    int targetRadius = -1;
    std::optional<int> teleportType;
    std::optional<int> teleportTargetType;
    std::optional<int> biomeId;

    std::string ToString() const override;

    static void Describe(Fields<CounterUnit>& fields);
};

struct AvatarCounterUnit : CounterUnit {
    bool free = false;
    bool starterAvatar = false;
    std::string thumbnailAsset;
    std::string halfBodyForegroundAsset;
    std::string halfBodyBackgroundAsset;

    static void Describe(Fields<AvatarCounterUnit>& fields);
};

/// An item that gives heroes experience, or that they need to gain a tier.
struct HeroCounterUnit : CounterUnit {
    /// The heroes for whom the item can be used. Null if it can be used for every hero.
    std::optional<std::vector<int>> validHeroTypes;

    bool ValidForHero(int heroType) const;

    static void Describe(Fields<HeroCounterUnit>& fields);
};

struct EnergyCounterUnit : CounterUnit {
    /// The `Energy::Type` that the item refills.
    int energyType = 0;

    static void Describe(Fields<EnergyCounterUnit>& fields);
};

struct SpeedupTokenCounterUnit : CounterUnit {
    /// The type of the timers that the token can speed up. Null if it can speed up every timer.
    std::optional<TimerType> speedupTimerType;

    static void Describe(Fields<SpeedupTokenCounterUnit>& fields);
};

struct ResourceTokenCounterUnit : CounterUnit {
    /// The `ResourceInfo::Type` that the item grants.
    int resourceType = 0;

    static void Describe(Fields<ResourceTokenCounterUnit>& fields);
};

struct RealmTransferCounterUnit : CounterUnit {
    int requiredCount = 1;
    bool generic = true;
    std::vector<int> eligibleShards;
    bool toHomeShard = false;
    bool updateHomeWorld = false;
    int cooldownPeriod = 0;
    bool overrideMaxMightRequirement = false;

    static void Describe(Fields<RealmTransferCounterUnit>& fields);
};

struct RaidEnergyCounterUnit : CounterUnit {
    enum class EnergyType { Primary, Secondary };

    EnergyType energyType = EnergyType::Primary;

    static void Describe(Fields<RaidEnergyCounterUnit>& fields);
};

} // namespace Pellory
