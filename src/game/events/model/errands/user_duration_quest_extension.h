#pragma once

#include "game/events/records/duration_quest.h"

namespace Pellory {

class DurationQuestActiveTimerTracker;

class UserDurationQuestExtension {
public:
    static bool IsStarted(const UserDurationQuest& quest) { return quest.startDate.has_value(); }
    /// Whether the errand occupies a slot. It does so from its start until its rewards are collected.
    static bool IsOngoing(const UserDurationQuest& quest) { return IsStarted(quest) && !quest.collectionDate; }
    static bool IsCompleted(const UserDurationQuest& quest);
    static bool IsProgressing(const UserDurationQuest& quest) { return IsStarted(quest) && !IsCompleted(quest); }
    static bool CanCollect(const UserDurationQuest& quest) { return !quest.collectionDate && IsCompleted(quest); }
    static bool CanStart(const UserDurationQuest& quest);
    static bool IsDisplayable(const UserDurationQuest& quest) { return !IsStarted(quest) || !quest.collectionDate; }

    /// Returns the tracker that counts down the errand. Returns null if `questType` isn't an errand's type.
    static Ref<DurationQuestActiveTimerTracker> GetTimerTracker(const UserDurationQuest& quest);

    /// Compares errands for `Sort`. Completed errands come first. Otherwise the order is by completion date, then by
    /// sort rank, then by id.
    static int Comparer(const Ref<UserDurationQuest>& a, const Ref<UserDurationQuest>& b);
};

} // namespace Pellory
