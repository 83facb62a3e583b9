/*
 * Makes the random choices for characters in the home: which animation they play and which
 * position they take at a place. A place tracks its booked positions by index, and that index is
 * the booking id which callers use to look up the position and later to give it back.
 */
#include "game/home/scene/agents/home_agent_location_config.h"

#include "runtime/fields.h"

namespace Pellory {
namespace {

// Weights set the odds. With weights 1 and 3 the total is 4: a draw of 0 picks the first entry,
// and 1 to 3 pick the second.
HomeCharacterAnimationType PickAnimation(const std::vector<HomeAgentAnimationEntry>& entries) {
    return entries.empty() ? HomeCharacterAnimationType::Idle : entries[GetRandomIndex(entries)].type;
}

} // namespace

void HomeAgentAnimationEntry::Describe(Fields<HomeAgentAnimationEntry>& fields) {
    fields.Add("type", &HomeAgentAnimationEntry::type).Add("weight", &HomeAgentAnimationEntry::weight);
}

std::optional<int> HomeAgentSlotLocation::BookOpenPosition() {
    if (!HasOpenPosition())
        return std::nullopt;
    // Starts at a random index and steps forward, wrapping at the end, until one is free. With
    // four positions, 3 and 0 taken and a draw of 3, it tries 3, then 0, and books 1. The check
    // above guarantees a free index, so the loop ends.
    int positionIndex = RandomIndex();
    // `Add` returns false if the position is taken.
    while (!usedPositions.Add(positionIndex))
        positionIndex = (positionIndex + 1) % static_cast<int>(positions.size());
    return positionIndex;
}

Vector3 HomeAgentSlotLocation::GetOpenPosition(int bookingId) const {
    // Checks only the range, not whether the position is booked. `GetAnyRandomPosition` relies on
    // this.
    if (bookingId < 0 || bookingId >= std::ssize(positions))
        return {};
    // Needs `Init` to have set the node first.
    return offsetTransform->TransformPoint(positions[bookingId]);
}

Vector3 HomeAgentSlotLocation::GetAnyRandomPosition() const {
    return GetOpenPosition(RandomIndex());
}

void HomeAgentSlotLocation::Describe(Fields<HomeAgentSlotLocation>& fields) {
    using Self = HomeAgentSlotLocation;
    // The node and the booked positions are left out, because they are run-time state and not
    // configuration.
    fields.Add("name", &Self::name)
        .Add("slotId", &Self::slotId)
        .Add("weight", &Self::weight)
        .Add("positions", &Self::positions)
        .Add("isExitLocation", &Self::isExitLocation)
        .Add("delayBeforeEnteringBack", &Self::delayBeforeEnteringBack);
}

HomeCharacterAnimationType HomeAgentLocationConfig::GetAnimationType() const {
    return PickAnimation(animationEntries);
}

HomeCharacterAnimationType HomeAgentLocationConfig::GetRandomAppointmentAnimation() const {
    return PickAnimation(appointmentAnimationEntries);
}

void HomeAgentLocationConfig::Describe(Fields<HomeAgentLocationConfig>& fields) {
    using Self = HomeAgentLocationConfig;
    fields.Add("maxConcurrentRazezes", &Self::maxConcurrentRazezes)
        .Add("delayBeforeNextTravel", &Self::delayBeforeNextTravel)
        .Add("fadeOutDuration", &Self::fadeOutDuration)
        .Add("fadeInDuration", &Self::fadeInDuration)
        .Add("maxTravelDuration", &Self::maxTravelDuration)
        .Add("appointmentDuration", &Self::appointmentDuration)
        .Add("appointmentChance", &Self::appointmentChance)
        .Add("animationEntries", &Self::animationEntries)
        .Add("appointmentAnimationEntries", &Self::appointmentAnimationEntries)
        .Add("entranceLocation", &Self::entranceLocation)
        .Add("slotLocations", &Self::slotLocations);
}

} // namespace Pellory
