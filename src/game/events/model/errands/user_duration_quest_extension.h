#pragma once

#include "game/events/records/duration_quest.h"

namespace Pellory {

class DurationQuestActiveTimerTracker;

class UserDurationQuestExtension {
public:
    static bool IsStarted(const UserDurationQuest& quest) { return quest.startDate.has_value(); }
    /// It holds a slot until it is collected.
    static bool IsOngoing(const UserDurationQuest& quest) { return IsStarted(quest) && !quest.collectionDate; }
    static bool IsCompleted(const UserDurationQuest& quest);
    static bool IsProgressing(const UserDurationQuest& quest) { return IsStarted(quest) && !IsCompleted(quest); }
    static bool CanCollect(const UserDurationQuest& quest) { return !quest.collectionDate && IsCompleted(quest); }
    static bool CanStart(const UserDurationQuest& quest);
    static bool IsDisplayable(const UserDurationQuest& quest) { return !IsStarted(quest) || !quest.collectionDate; }

    /// Null for a quest of neither pool.
    static Ref<DurationQuestActiveTimerTracker> GetTimerTracker(const UserDurationQuest& quest);

    /// For `Sort`: the completed first, then by completion date, sort rank and id.
    static int Comparer(const Ref<UserDurationQuest>& a, const Ref<UserDurationQuest>& b);
};

} // namespace Pellory
