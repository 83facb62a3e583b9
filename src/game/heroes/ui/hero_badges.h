#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Base of the badges that count heroes. Overrides of `Observe` must call `HeroBadgeDataSource::Observe`.
class HeroBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
};

/// Counts the heroes who are away from home, in the city.
class AwayHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void UpdateBadgeCount() override;
};

/// Shows 1 if a hero needs healing and no hero is being healed.
class HeroHealTimerMenuButtonBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Shows 1 while a healing slot is free and a hero at home has low health. Ignores heroes whom the player has already
/// seen in the healing view, until the player begins to heal a hero.
class RoomyHealBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the heroes who could move into an empty room, including heroes whom the player could get now. Counts at most
/// one hero for each empty room.
class UnassignedHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Shows 1 if a hero could move into an empty room on another floor. Shows nothing if the current floor has an empty
/// room itself.
class UnassignedRoomyFloorBadgeDataSource : public HeroBadgeDataSource {
public:
    static constexpr int ROOMS_PER_FLOOR = 4;
    static constexpr int START_ROOMY_FLOOR = 1;

private:
    void Observe() override;
    void UpdateBadgeCount() override;

    static HashSet<int> FloorsWithEmptyBedroom();
};

/// Counts the heroes whom the player can get now, and those with a room who can gain a level or a tier. Shows nothing
/// while the home has no rooms for heroes.
class UpgradableHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
