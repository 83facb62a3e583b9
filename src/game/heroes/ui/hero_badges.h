#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Base of the badges that count heroes. An override of `Observe` calls this one.
class HeroBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
};

/// Those who are out in the realm.
class AwayHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void UpdateBadgeCount() override;
};

/// Lights while nobody is healing although somebody needs to.
class HeroHealTimerMenuButtonBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Lights while a free slot could heal somebody at home, of whom the player has not been told.
class RoomyHealBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Those who could move into the empty posts.
class UnassignedHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Lights while somebody waits for a post, and only other floors than the one shown have an empty one.
class UnassignedRoomyFloorBadgeDataSource : public HeroBadgeDataSource {
public:
    static constexpr int ROOMS_PER_FLOOR = 4;
    static constexpr int START_ROOMY_FLOOR = 1;

private:
    void Observe() override;
    void UpdateBadgeCount() override;

    static HashSet<int> FloorsWithEmptyPost();
};

/// Those who can be hired, and those with a post who can gain a level or a tier.
class UpgradableHeroBadgeDataSource : public HeroBadgeDataSource {
private:
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
