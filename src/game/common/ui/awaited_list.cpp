#include "game/common/ui/awaited_list.h"

#include "game/common/player_facing_errors.h"
#include "ui/widgets/abstract_widget_populator.h"

#include <algorithm>

namespace Pellory {

AwaitedList::AwaitedList(AbstractWidgetPopulator& populator) : show(&populator, &AbstractWidgetPopulator::SetDirty) {}

AwaitedList::AwaitedList(AbstractWidgetPopulator& populator, const ValueDictionary& data) : AwaitedList(populator) {
    Add(data);
}

bool AwaitedList::Call::End(Stage stage, const Value& failure, const std::string& message) const {
    if (number != list->calls)
        return false;
    list->reason = RemoteClientUtility::GetErrorMessage(failure, message);
    list->Enter(stage);
    if (stage == Stage::Failed)
        list->OnFailure(failure);
    return true;
}

AwaitedList::Call AwaitedList::Begin(const Callback<>& whatToRepeat) {
    again = whatToRepeat;
    Enter(stage == Stage::Arrived ? stage : Stage::Waiting);
    isUnderWay = true;
    isForPlayer = false;
    return {*this, ++calls};
}

AwaitedList::Call AwaitedList::BeginForPlayer(const Callback<>& whatToRepeat) {
    const Call call = Begin(whatToRepeat);
    isForPlayer = !IsEmpty();
    return call;
}

AwaitedList::Call AwaitedList::BeginSearch(const Callback<>& whatToRepeat) {
    if (IsEmpty())
        Reset();
    const Call call = Begin(whatToRepeat);
    isForPlayer = true;
    return call;
}

void AwaitedList::OnFailure(const Value& failure) {
    const auto repeat = [this, failed = calls] {
        if (calls == failed)
            again();
    };
    if (isForPlayer)
        ShowErrorMessageToPlayer(reason);
    else
        AskAgainLater({Owner(), repeat})(failure, reason);
}

void AwaitedList::Reset() {
    ++calls;
    for (List& list : lists)
        list.isEmpty = true;
    Enter(Stage::Unasked);
}

void AwaitedList::SetEmpty(const ValueDictionary& data, bool isEmpty) {
    const auto list = std::ranges::find_if(lists, [&](const List& each) { return each.data.IsSameAs(data); });
    list->isEmpty = isEmpty;
    Write(*list);
}

void AwaitedList::Enter(Stage next) {
    stage = next;
    isUnderWay = false;
    for (const List& list : lists)
        Write(list);
}

void AwaitedList::Write(const List& list) const {
    // Repeats the call only if it has failed. The player may tap "Retry" twice, and the call of the first tap is then
    // already running.
    const Callback<> tryAgain{Owner(), [this] {
                                  if (stage == Stage::Failed)
                                      again();
                              }};
    list.data["list_state"] = list.isEmpty ? Value(ValueDictionary{{"is_unasked", stage == Stage::Unasked},
                                                                   {"is_waiting", stage == Stage::Waiting},
                                                                   {"has_failed", stage == Stage::Failed},
                                                                   {"failure_text", reason},
                                                                   {"is_empty", stage == Stage::Arrived},
                                                                   {"try_again_params", ValueList{tryAgain}}})
                                           : Value();
    show();
}

} // namespace Pellory
