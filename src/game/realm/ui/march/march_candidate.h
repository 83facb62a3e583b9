#pragma once

#include "game/realm/ui/march/march_target.h"
#include "game/realm/ui/march/pve_difficulty.h"

namespace Pellory {

struct OverlayIconConfig;
struct UserHero;

/// One of the player's heroes who could be sent to a target, with their health, location and chances of success.
class MarchCandidate {
public:
    /// A hero who is `TooStressed` will probably fail. A hero who is `MaxStressed` has no health left, and can't go.
    enum class HeroHealthState { Healthy, TooStressed, MaxStressed };

    MarchCandidate(const Ref<UserHero>& hero, const Ref<MarchTarget>& target) : hero(hero), target(target) {}

    HeroHealthState GetHeroHealthState() const;
    /// Whether the hero is already out. Their march is then moved, and no new march is sent.
    bool IsAlreadyOut() const;
    /// Returns the tile of the lobby where the hero waits, or of the job where they work. Null if the hero is anywhere
    /// else.
    std::optional<RealmCoordinate> GetTileToMoveFrom() const;
    /// Returns how many seconds before the rally's departure the hero would arrive. Negative if the hero would be late,
    /// or if this can't be calculated.
    double SecondsToSpare() const;
    bool WouldMissRally() const { return target->IsJoiningOffensiveRally() && SecondsToSpare() < 0; }
    DictionaryRef GetEncounterContext(const WorldPveHero& targetHero) const;

    /// Writes the widget data about the hero for the dialog that sends a march. `maxDifficultyNumber` is the highest
    /// difficulty that the dialog can show.
    void Populate(const DictionaryRef& data, const Ref<OverlayIconConfig>& icons, int maxDifficultyNumber) const;

private:
    bool IsExpectedToFail() const;
    /// Whether the march time can be calculated. For this, the store must have the player's home or, if the hero is
    /// out, their march.
    bool CanTellMarchTime() const;
    PveDifficulty GetSoloPveDifficultyRating(const WorldPveHero& targetHero, int maxDifficultyNumber) const;
    void PopulateHeroCard(const DictionaryRef& data) const;
    void PopulateDifficulty(const DictionaryRef& data, int maxDifficultyNumber) const;
    void PopulateWhereabouts(const DictionaryRef& data, const Ref<OverlayIconConfig>& icons) const;
    void PopulateCollectTime(const DictionaryRef& data) const;

    Ref<UserHero> hero;
    Ref<MarchTarget> target;
};

} // namespace Pellory
