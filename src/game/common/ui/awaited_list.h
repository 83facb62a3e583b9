#pragma once

#include "net/remote_client_utility.h"

#include <algorithm>

namespace Nuvo {
class AbstractWidgetPopulator;
}

namespace Pellory {

/// Tracks the calls that fill a list. While the list is empty, the kit's tag `Awaited` shows in its place whether the
/// call is still running, has returned no entries or has failed. Use it like this:
///
///     const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &GroupInboxPopulator::FetchInvites});
///     GroupAPI::GetInvitesForUser({this, call.OnSuccess(onInvites)}, {this, call.OnFailure()}, /*retry=*/true);
class AwaitedList {
    enum class Stage { Unasked, Waiting, Failed, Arrived };

public:
    /// Wraps the callbacks of one call. They do nothing if the list has begun another call since, or has been reset.
    class Call {
    public:
        /// Wraps the success callback. If the answer contains no record, the call counts as failed.
        auto OnSuccess(const auto& onAnswer) const {
            return [call = *this, onAnswer](const auto& answer) {
                const bool hasRecord = HasRecord(answer);
                if (call.End(hasRecord ? Stage::Arrived : Stage::Failed) && hasRecord)
                    onAnswer(answer);
            };
        }
        /// Returns a success callback that only marks the call as successful. Use it if a store keeps the answer, and
        /// the screen fills the list from the store.
        auto OnSuccess() const {
            return OnSuccess([](const auto&) {});
        }
        auto OnFailure(const RemoteFailureCallback<>& onFailure = {}) const {
            return [call = *this, onFailure](const Value& data, const std::string& message) {
                if (call.End(Stage::Failed, data, message))
                    onFailure(data, message);
            };
        }

        /// Notes that the call has succeeded (`hasArrived`) or failed. Use this if the call runs the same callback in
        /// both cases.
        void End(bool hasArrived) const { End(hasArrived ? Stage::Arrived : Stage::Failed); }

    private:
        friend class AwaitedList;

        Call(AwaitedList& list, int callNumber) : list(&list), callNumber(callNumber) {}
        bool End(Stage stage, const Value& failure = {}, const std::string& message = "") const;
        static bool HasRecord(const auto&) { return true; }
        template <class T>
        static bool HasRecord(const Ref<T>& packet) {
            return packet != nullptr;
        }

        AwaitedList* list;
        int callNumber;
    };

    /// Use this constructor for one list of a populator. `data` is the dictionary that the tag `Awaited` reads.
    AwaitedList(AbstractWidgetPopulator& populator, const DictionaryRef& data);
    /// Use this constructor if one call fills several lists of a populator. Pass the data of each list to `Add`.
    explicit AwaitedList(AbstractWidgetPopulator& populator);
    /// Use this constructor outside populators. The callback must refresh the view, and its owner must be the object
    /// that contains the `AwaitedList`.
    explicit AwaitedList(Callback<> refreshView) : refreshView(std::move(refreshView)) {}
    /// From now on, writes the state of the call into `data`, the dictionary that the tag `Awaited` reads.
    void Add(const DictionaryRef& data) { lists.push_back({data}); }
    AwaitedList(const AwaitedList&) = delete;
    AwaitedList& operator=(const AwaitedList&) = delete;

    /// Use this before a call that the screen makes by itself, and wrap the call's callbacks with the result.
    /// `repeatAfterFailure` must repeat the call. It may run some time after a failure, or when the player taps
    /// "Retry".
    Call TrackCall(const Callback<>& repeatAfterFailure);
    /// Like `TrackCall`, but if the list already has entries, a failure is shown in a message box, and the call isn't
    /// repeated automatically. Use this for more entries, which the player has requested.
    Call TrackCallWithAlertIfFilled(const Callback<>& repeatAfterFailure);
    /// Like `TrackCall`, but for a search that the player has started. The results of the previous search stay visible
    /// until the new ones arrive. A failure is shown in a message box, and the search isn't repeated automatically.
    Call TrackSearch(const Callback<>& repeatAfterFailure);
    /// Marks the lists as empty and not requested yet. If a call for them is still under way, its callbacks do nothing.
    void Reset();
    /// Call this each time that the list has been filled. `isEmpty` says whether it has no entries.
    void SetIsEmpty(bool isEmpty) { SetIsEmpty(lists.front().data, isEmpty); }
    void SetIsEmpty(const DictionaryRef& data, bool isEmpty);

    bool IsUnderWay() const { return isUnderWay; }
    /// Whether the list must be requested, because no call for it has begun since the last `Reset`, or the last call
    /// has failed.
    bool IsMissing() const { return stage == Stage::Unasked || stage == Stage::Failed; }
    /// Returns the object that contains this `AwaitedList`.
    Ref<Object> Owner() const { return refreshView.Owner(); }

private:
    struct List {
        DictionaryRef data;
        bool isEmpty = true;
    };

    bool IsEmpty() const { return std::ranges::all_of(lists, &List::isEmpty); }
    void EnterStage(Stage next);
    void WriteListState(const List& list) const;
    void RepeatLaterOrShowAlert(const Value& failure);

    Callback<> refreshView;
    std::vector<List> lists;
    Stage stage = Stage::Unasked;
    bool isUnderWay = false;
    bool showsAlertOnFailure = false;
    std::string failureText;
    int latestCallNumber = 0;
    Callback<> repeatCall;
};

} // namespace Pellory
