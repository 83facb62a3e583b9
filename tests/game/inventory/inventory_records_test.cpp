#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/user_resource_extension.h"
#include "game/inventory/records/resource.h"
#include "runtime/fields.h"
#include "tests/game/harness/writable.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

Ref<CounterUnit> Item(std::string_view json) {
    return FromJson<Ref<CounterUnit>>(json, "item");
}

TEST(CounterUnit, IsReadAndWrittenAsTheClassOfItsType) {
    const struct {
        int type;
        const std::type_info& kind;
        const char* ownKey;
        Value ownValue;
    } cases[] = {
        {2, typeid(AvatarCounterUnit), "thumbnail_asset", "Face"},
        {101, typeid(HeroCounterUnit), "valid_hero_types", ListRef{3, 4}},
        {200, typeid(HeroCounterUnit), "valid_hero_types", ListRef{}},
        {102, typeid(EnergyCounterUnit), "energy_type", 2},
        {103, typeid(SpeedupTokenCounterUnit), "speedup_timer_type", 14},
        {104, typeid(ResourceTokenCounterUnit), "resource_type", 3},
        {108, typeid(RealmTransferCounterUnit), "generic", false},
        {1001, typeid(RaidEnergyCounterUnit), "energy_type", 1},
        {5, typeid(CounterUnit), "max_count", int64_t{1} << 40},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.type);
        const auto item = FromValue<Ref<CounterUnit>>(DictionaryRef{{"type", each.type}, {each.ownKey, each.ownValue}});
        const Ref<CounterUnit> again = Item(ToJson(item));
        const CounterUnit& record = *again;
        EXPECT_EQ(typeid(record), each.kind);
        EXPECT_EQ(ToValue(again).Get("type"), each.type);
        EXPECT_EQ(ToValue(again).Get(each.ownKey), each.ownValue);
    }
}

TEST(CounterUnit, CannotBeReadWithoutAType) {
    EXPECT_THAT([] { Item(R"({"id": 7})"); }, testing::ThrowsMessage<DataError>(testing::StartsWith("item.type: ")));
}

TEST(CounterUnit, WithoutAListOfHeroesItSuitsThemAll) {
    const auto suits = [](std::string_view json) { return Item(json).Cast<HeroCounterUnit>()->ValidForHero(4); };
    EXPECT_TRUE(suits(R"({"type": 200})"));
    EXPECT_TRUE(suits(R"({"type": 200, "valid_hero_types": [3, 4]})"));
    EXPECT_FALSE(suits(R"({"type": 200, "valid_hero_types": []})"));
}

TEST(CounterUnitExtension, OnlyAnUntargetedTeleportIsUsableFromTheInventory) {
    EXPECT_FALSE(CounterUnitExtension::CanUse(*Item(R"({"type": 107})")));
    EXPECT_TRUE(CounterUnitExtension::CanUse(*Item(R"({"type": 107, "teleport_target_type": 3})")));
}

TEST(CounterUnitExtension, ATokenServesOnlyWhatItNames) {
    const Ref<CounterUnit> resource = Item(R"({"type": 104, "resource_type": 2, "active": true})");
    EXPECT_TRUE(CounterUnitExtension::IsTokenGrantingReward(*resource, RewardType::RESOURCE, 2));
    EXPECT_FALSE(CounterUnitExtension::IsTokenGrantingReward(*resource, RewardType::RESOURCE, 1));
    EXPECT_FALSE(CounterUnitExtension::IsTokenGrantingReward(*resource, RewardType::ENERGY, 2));
    Writable(*resource).active = false;
    EXPECT_FALSE(CounterUnitExtension::IsTokenGrantingReward(*resource, RewardType::RESOURCE, 2));

    // Explorations have the timer type 0. This must not be confused with an absent type, which means all timers.
    const Ref<CounterUnit> speedup = Item(R"({"type": 103, "speedup_timer_type": 0})");
    EXPECT_TRUE(CounterUnitExtension::CanSpeedupTimerType(*speedup, TimerType::EXPLORATION));
    EXPECT_FALSE(CounterUnitExtension::CanSpeedupTimerType(*speedup, TimerType::RESEARCH));
    EXPECT_TRUE(CounterUnitExtension::CanSpeedupTimerType(*Item(R"({"type": 103})"), TimerType::RESEARCH));
    EXPECT_FALSE(CounterUnitExtension::CanSpeedupTimerType(*resource, TimerType::RESEARCH));
}

TEST(UserResourceExtension, ProductionRunsFromItsStartToItsCap) {
    auto resource =
        FromJson<UserResource>(R"({"rate": 2, "production_cap": 7201, "production_start_time": 1800000000})");
    EXPECT_EQ(UserResourceExtension::GetTimeToFull(resource, 1800000600).TotalSeconds(), 3000.5);
    EXPECT_EQ(UserResourceExtension::GetTimeToFull(resource, 1800009000), TimeSpan::Zero());
    EXPECT_EQ(UserResourceExtension::GetTimeWhenFullInSeconds(resource), 1800003601);
    resource.rate = 0;
    EXPECT_EQ(UserResourceExtension::GetTimeToFullFromProductionStartTime(resource), TimeSpan::Zero());
}

} // namespace
} // namespace Pellory
