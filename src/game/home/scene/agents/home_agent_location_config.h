#pragma once

#include "game/home/scene/agents/home_character_agent.h"
#include "runtime/hash_set.h"
#include "runtime/random.h"

namespace Pellory {

struct WeightedRandomItem {
    int weight = 1;
};

/// By weight, among the items that are not excluded; 0 when there is none.
template <std::derived_from<WeightedRandomItem> T>
size_t GetRandomIndex(const std::vector<T>& items, const std::function<bool(const T&)>& isExcluded = {}) {
    const auto weightOf = [&](const T& item) { return isExcluded && isExcluded(item) ? 0 : item.weight; };
    int total = 0;
    for (const T& item : items)
        total += weightOf(item);
    int remaining = Random::Shared().Range(0, total);
    for (size_t i = 0; i < items.size(); ++i) {
        remaining -= weightOf(items[i]);
        if (remaining < 0)
            return i;
    }
    return 0;
}

struct HomeAgentAnimationEntry : WeightedRandomItem {
    HomeCharacterAnimationType type = HomeCharacterAnimationType::Idle;

    static void Describe(Fields<HomeAgentAnimationEntry>& fields);
};

/// A spot of the home, with a few positions at which one character each can stand.
struct HomeAgentSlotLocation : WeightedRandomItem {
    std::string name;
    int slotId = 0;
    std::vector<Vector3> positions;
    /// A character who comes here goes out for a while.
    bool isExitLocation = false;
    /// The least and the most seconds.
    Vector2 delayBeforeEnteringBack{5, 10};

    /// The positions are in that node's space.
    void Init(Handle<SceneNode> origin) { offsetTransform = std::move(origin); }

    bool HasOpenPosition() const { return usedPositions.Count() < std::ssize(positions); }
    bool HasUsedPositions() const { return !usedPositions.IsEmpty(); }
    /// The id of a random one; nothing when all are taken.
    std::optional<int> BookOpenPosition();
    void ReturnOpenPosition(int bookingId) { usedPositions.Remove(bookingId); }
    /// These two are in world space. The origin stands for an id that is out of range.
    Vector3 GetOpenPosition(int bookingId) const;
    Vector3 GetAnyRandomPosition() const;

    bool operator==(const HomeAgentSlotLocation& other) const { return slotId == other.slotId; }
    static void Describe(Fields<HomeAgentSlotLocation>& fields);

private:
    int RandomIndex() const { return Random::Shared().Range(0, static_cast<int>(positions.size())); }

    Handle<SceneNode> offsetTransform;
    HashSet<int> usedPositions;
};

/// Where the home's characters go and what they do there. A `Vector2` is the least and the most seconds.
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

    /// For a stop alone, and for a meeting.
    HomeCharacterAnimationType GetAnimationType() const;
    HomeCharacterAnimationType GetRandomAppointmentAnimation() const;

    static void Describe(Fields<HomeAgentLocationConfig>& fields);
};

} // namespace Pellory
