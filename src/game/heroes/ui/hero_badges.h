#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Base of the badges that count heroes. Overrides of `Observe` must call the function of this class.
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

/// Shows 1 while a hero needs healing and no hero is being healed.
class HeroHealTimerMenuButtonBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Shows 1 while a healing slot is free and a hero at home needs healing, until the player has seen it in the healing
/// view.
class RoomyHealBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the heroes who could move into the empty rooms.
class UnassignedHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Shows 1 while a hero needs a room and all empty rooms are on other floors than the one shown.
class UnassignedRoomyFloorBadgeDataSource : public HeroBadgeDataSource {
public:
    static constexpr int ROOMS_PER_FLOOR = 4;
    static constexpr int START_ROOMY_FLOOR = 1;

private:
    void Observe() override;
    void UpdateBadgeCount() override;

    static HashSet<int> FloorsWithEmptyPost();
};

/// Counts the heroes who can be hired, and those with a room who can gain a level or a tier.
class UpgradableHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
