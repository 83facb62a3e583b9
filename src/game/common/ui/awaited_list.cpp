#include "game/common/ui/awaited_list.h"

#include "game/common/player_facing_errors.h"
#include "ui/widgets/abstract_widget_populator.h"

#include <algorithm>

namespace Pellory {

AwaitedList::AwaitedList(AbstractWidgetPopulator& populator)
    : refreshView(&populator, &AbstractWidgetPopulator::SetDirty) {}

AwaitedList::AwaitedList(AbstractWidgetPopulator& populator, const DictionaryRef& data) : AwaitedList(populator) {
    Add(data);
}

bool AwaitedList::Call::End(Stage stage, const Value& failure, const std::string& message) const {
    // Returns false if the list has begun another call since, or has been reset. `OnSuccess` and `OnFailure` then don't
    // run the callbacks that they wrap.
    const bool isOutdated = callNumber != list->latestCallNumber;
    if (isOutdated)
        return false;
    // After a success, this text is empty.
    list->failureText = RemoteClientUtility::GetErrorMessage(failure, message);
    list->EnterStage(stage);
    if (stage == Stage::Failed)
        list->RepeatLaterOrShowAlert(failure);
    return true;
}

AwaitedList::Call AwaitedList::TrackCall(const Callback<>& repeatAfterFailure) {
    repeatCall = repeatAfterFailure;
    // A list in the stage `Arrived` isn't shown as loading while it is requested again.
    EnterStage(stage == Stage::Arrived ? Stage::Arrived : Stage::Waiting);
    isUnderWay = true;
    showsAlertOnFailure = false; // `TrackSearch` and `TrackCallWithAlertIfFilled` may change this.
    return {*this, ++latestCallNumber};
}

AwaitedList::Call AwaitedList::TrackCallWithAlertIfFilled(const Callback<>& repeatAfterFailure) {
    const Call call = TrackCall(repeatAfterFailure);
    showsAlertOnFailure = !IsEmpty();
    return call;
}

AwaitedList::Call AwaitedList::TrackSearch(const Callback<>& repeatAfterFailure) {
    if (IsEmpty())
        Reset();
    const Call call = TrackCall(repeatAfterFailure);
    showsAlertOnFailure = true;
    return call;
}

void AwaitedList::RepeatLaterOrShowAlert(const Value& failure) {
    if (showsAlertOnFailure)
        return ShowErrorMessageToPlayer(failureText);
    const auto repeatUnlessOutdated = [this, failedCallNumber = latestCallNumber] {
        if (latestCallNumber == failedCallNumber)
            repeatCall();
    };
    // `RetryLater` only returns a failure callback, so this must also call it.
    const RemoteFailureCallback<> waitAndRepeat = RetryLater({Owner(), repeatUnlessOutdated});
    waitAndRepeat(failure, failureText);
}

void AwaitedList::Reset() {
    // With a new number, a call that is still under way is outdated.
    ++latestCallNumber;
    for (List& list : lists)
        list.isEmpty = true;
    EnterStage(Stage::Unasked);
}

void AwaitedList::SetIsEmpty(const DictionaryRef& data, bool isEmpty) {
    const auto list = std::ranges::find_if(lists, [&](const List& each) { return each.data.IsSameAs(data); });
    list->isEmpty = isEmpty;
    WriteListState(*list);
}

void AwaitedList::EnterStage(Stage next) {
    stage = next;
    isUnderWay = false;
    for (const List& list : lists)
        WriteListState(list);
}

void AwaitedList::WriteListState(const List& list) const {
    // Repeats the call only if it has failed. The player may tap "Retry" twice, and the call of the first tap is then
    // already running.
    const Callback<> tryAgain{Owner(), [this] {
                                  if (stage == Stage::Failed)
                                      repeatCall();
                              }};
    // Only an empty list needs a spinner or a message in its place.
    list.data["list_state"] = list.isEmpty ? Value(DictionaryRef{{"is_unasked", stage == Stage::Unasked},
                                                                 {"is_waiting", stage == Stage::Waiting},
                                                                 {"has_failed", stage == Stage::Failed},
                                                                 {"failure_text", failureText},
                                                                 {"is_empty", stage == Stage::Arrived},
                                                                 {"try_again_params", ListRef{tryAgain}}})
                                           : Value();
    refreshView();
}

} // namespace Pellory
