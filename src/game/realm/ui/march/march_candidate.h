#pragma once

#include "game/realm/ui/march/march_target.h"
#include "game/realm/ui/march/pve_difficulty.h"

namespace Pellory {

struct OverlayIconConfig;
struct UserHero;

/// A hero as the one to send to a target: how they are, where they are, and how it may go.
class MarchCandidate {
public:
    enum class HeroHealthState { Healthy, TooStressed, MaxStressed };

    MarchCandidate(const Ref<UserHero>& hero, const Ref<MarchTarget>& target) : hero(hero), target(target) {}

    HeroHealthState GetHeroHealthState() const;
    /// They are out, so that their march is the one to move.
    bool IsMovingExistingMarch() const;
    /// Where one who is out can go on from; nothing while they cannot, or are at home.
    std::optional<RealmCoordinate> GetCurrentLocation() const;
    /// Before the rally leaves, once the hero has come to it. Negative when it cannot be reached.
    double SecondsToSpare() const;
    bool IsMarchLate() const { return target->IsJoiningOffensiveRally() && SecondsToSpare() < 0; }
    ValueDictionary GetEncounterContext(const WorldPveHero& targetHero) const;

    /// What the dialog shows of them. The difficulty has as many steps as it says.
    void Populate(const ValueDictionary& data, const Ref<OverlayIconConfig>& icons, int maxDifficultyNumber) const;

private:
    bool IsExpectedToFail() const;
    /// Where they would start is unknown until the store has their home or march.
    bool CanTellMarchTime() const;
    PveDifficulty GetSoloPveDifficultyRating(const WorldPveHero& foe, int maxDifficultyNumber) const;
    void PopulateHeroCard(const ValueDictionary& data) const;
    void PopulateDifficulty(const ValueDictionary& data, int maxDifficultyNumber) const;
    void PopulateWhereabouts(const ValueDictionary& data, const Ref<OverlayIconConfig>& icons) const;
    void PopulateCollectTime(const ValueDictionary& data) const;

    Ref<UserHero> hero;
    Ref<MarchTarget> target;
};

} // namespace Pellory
