#pragma once

#include "net/remote_client_utility.h"

#include <algorithm>

namespace Nuvo {
class AbstractWidgetPopulator;
}

namespace Pellory {

/// A list that a call fills. While it is empty, the kit's `Awaited` says in its place whether it is on its way, has no
/// entries, or did not arrive, and why. What a screen asks for by itself is then asked for again after a while:
///
///     const auto call = list.Begin({this, &GroupInboxPopulator::FetchInvites});
///     GroupAPI::GetInvitesForUser({this, call.Then(onInvites)}, {this, call.Failed()}, /*retry=*/true);
class AwaitedList {
    enum class Stage { Unasked, Waiting, Failed, Arrived };

public:
    /// Wraps the callbacks of one call. They do nothing once there has been another.
    class Call {
    public:
        /// An answer without its packet counts as a refusal.
        auto Then(const auto& onAnswer) const {
            return [call = *this, onAnswer](const auto& answer) {
                const bool isThere = IsThere(answer);
                if (call.End(isThere ? Stage::Arrived : Stage::Failed) && isThere)
                    onAnswer(answer);
            };
        }
        /// For a list that a store passes on.
        auto Then() const {
            return Then([](const auto&) {});
        }
        auto Failed(const RemoteFailureCallback<>& onFailure = {}) const {
            return [call = *this, onFailure](const Value& data, const std::string& message) {
                if (call.End(Stage::Failed, data, message))
                    onFailure(data, message);
            };
        }

        /// For a call that only tells that it has ended.
        void End(bool hasArrived) const { End(hasArrived ? Stage::Arrived : Stage::Failed); }

    private:
        friend class AwaitedList;

        Call(AwaitedList& list, int number) : list(&list), number(number) {}
        bool End(Stage stage, const Value& failure = {}, const std::string& message = "") const;
        static bool IsThere(const auto&) { return true; }
        template <class T>
        static bool IsThere(const Ref<T>& packet) {
            return packet != nullptr;
        }

        AwaitedList* list;
        int number;
    };

    /// A member of the populator. `data` is the dictionary that the list lies in.
    AwaitedList(AbstractWidgetPopulator& populator, const ValueDictionary& data);
    /// For several lists that one call fills.
    explicit AwaitedList(AbstractWidgetPopulator& populator);
    /// For what is part of a populator. `show` belongs to it, and has the data shown.
    explicit AwaitedList(Callback<> show) : show(std::move(show)) {}
    void Add(const ValueDictionary& data) { lists.push_back({data}); }
    AwaitedList(const AwaitedList&) = delete;
    AwaitedList& operator=(const AwaitedList&) = delete;

    /// `again` is what "Retry" does. A list that is known to be empty goes on saying so.
    Call Begin(const Callback<>& again);
    /// For more entries, which the player has asked for. Where there are some, a box tells of a failure.
    Call BeginForPlayer(const Callback<>& again);
    /// For what the player seeks, which only "Retry" repeats. What an earlier search has found stays until the answer,
    /// and for good if there is none, of which a box tells.
    Call BeginSearch(const Callback<>& again);
    /// As before the first call, and empty.
    void Reset();
    /// Has to be told whenever the list was filled.
    void SetEmpty(bool isEmpty) { SetEmpty(lists.front().data, isEmpty); }
    void SetEmpty(const ValueDictionary& data, bool isEmpty);

    bool IsUnderWay() const { return isUnderWay; }
    /// Neither there nor on its way.
    bool IsMissing() const { return stage == Stage::Unasked || stage == Stage::Failed; }
    /// What has this as a member.
    Ref<Object> Owner() const { return show.Owner(); }

private:
    struct List {
        ValueDictionary data;
        bool isEmpty = true;
    };

    bool IsEmpty() const { return std::ranges::all_of(lists, &List::isEmpty); }
    void Enter(Stage next);
    void Write(const List& list) const;
    void OnFailure(const Value& failure);

    Callback<> show;
    std::vector<List> lists;
    Stage stage = Stage::Unasked;
    bool isUnderWay = false;
    bool isForPlayer = false;
    std::string reason;
    int calls = 0;
    Callback<> again;
};

} // namespace Pellory
