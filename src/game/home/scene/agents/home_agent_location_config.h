#pragma once

#include "game/home/scene/agents/home_character_agent.h"
#include "runtime/hash_set.h"
#include "runtime/random.h"

namespace Pellory {

struct WeightedRandomItem {
    int weight = 1;
};

/// Returns the index of a random item for which `isExcluded` returns false. An item with a higher weight is more
/// likely. Returns 0 if all items are excluded.
template <std::derived_from<WeightedRandomItem> T>
size_t GetRandomIndex(const std::vector<T>& items, const std::function<bool(const T&)>& isExcluded = {}) {
    const auto weightOf = [&](const T& item) { return isExcluded && isExcluded(item) ? 0 : item.weight; };
    int totalWeight = 0;
    for (const T& item : items)
        totalWeight += weightOf(item);
    int remainingWeight = Random::Shared().Range(0, totalWeight);
    for (size_t i = 0; i < items.size(); ++i) {
        remainingWeight -= weightOf(items[i]);
        if (remainingWeight < 0)
            return i;
    }
    return 0;
}

struct HomeAgentAnimationEntry : WeightedRandomItem {
    HomeCharacterAnimationType type = HomeCharacterAnimationType::Idle;

    static void Describe(Fields<HomeAgentAnimationEntry>& fields);
};

/// A place in the home where characters go. Each position is meant for one character.
struct HomeAgentSlotLocation : WeightedRandomItem {
    std::string name;
    /// Identifies this place. It isn't the id of a furniture slot.
    int slotId = 0;
    std::vector<Vector3> positions;
    /// Whether wandering characters can leave the home at this place.
    bool isExitLocation = false;
    /// When a wandering character has left the home here, a random character can appear at another place some time
    /// later. This is the minimum and the maximum of this time, in seconds.
    Vector2 delayBeforeEnteringBack{5, 10};

    /// Sets the node in whose local space `positions` are.
    void Init(Handle<SceneNode> origin) { offsetTransform = std::move(origin); }

    bool HasOpenPosition() const { return usedPositions.Count() < std::ssize(positions); }
    bool HasUsedPositions() const { return !usedPositions.IsEmpty(); }
    /// Books a random free position and returns its id. Returns null if all positions are taken.
    std::optional<int> BookOpenPosition();
    void ReturnOpenPosition(int bookingId) { usedPositions.Remove(bookingId); }
    /// Returns the position with this id, or the origin if the id is invalid. The next function returns a random
    /// position, free or not. Both positions are in world space.
    Vector3 GetOpenPosition(int bookingId) const;
    Vector3 GetAnyRandomPosition() const;

    bool operator==(const HomeAgentSlotLocation& other) const { return slotId == other.slotId; }
    static void Describe(Fields<HomeAgentSlotLocation>& fields);

private:
    int RandomIndex() const { return Random::Shared().Range(0, static_cast<int>(positions.size())); }

    Handle<SceneNode> offsetTransform;
    HashSet<int> usedPositions;
};

/// Says where the characters in the home go, and what they do there. Each `Vector2` contains a minimum and a maximum
/// number of seconds.
struct HomeAgentLocationConfig {
    int maxConcurrentRazezes = 3;
    Vector2 delayBeforeNextTravel{2.5f, 8};
    float fadeOutDuration = 1;
    float fadeInDuration = 1;
    float maxTravelDuration = 30;
    Vector2 appointmentDuration{10, 15};
    float appointmentChance = 0.3f;
    std::vector<HomeAgentAnimationEntry> animationEntries;
    std::vector<HomeAgentAnimationEntry> appointmentAnimationEntries;
    HomeAgentSlotLocation entranceLocation;
    std::vector<HomeAgentSlotLocation> slotLocations;

    /// Returns a random animation for a character who is alone. The next function returns one for characters who meet.
    HomeCharacterAnimationType GetAnimationType() const;
    HomeCharacterAnimationType GetRandomAppointmentAnimation() const;

    static void Describe(Fields<HomeAgentLocationConfig>& fields);
};

} // namespace Pellory
