#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

#include <map>
#include <set>

namespace Nuvo {

/// The error that the player sees if a button can't be used because of `state`.
template <NamedEnum T>
struct NotActionableStateError {
    T state{};
    LocalizedString errorTitle = "Oops!";
    LocalizedString errorMessage = "You cannot do this action!";

    static void Describe(Fields<NotActionableStateError>& fields) {
        fields.Add("state", &NotActionableStateError::state)
            .Add("title", &NotActionableStateError::errorTitle)
            .Add("message", &NotActionableStateError::errorMessage);
    }
};

/// Keeps track of the reasons why a button can't be used now. The values of `T` are the possible reasons. If several
/// apply, the player sees the error for the smallest value.
template <NamedEnum T>
class ActionableButtonStateHandler {
public:
    using StateError = NotActionableStateError<T>;

    /// `errors` has the texts that tell the player why the button can't be used, one for each reason. A reason without
    /// an entry there gets a default text. If `usesAllStates` is true, a missing entry is also logged as an error.
    explicit ActionableButtonStateHandler(const std::vector<StateError>& errors = {}, bool usesAllStates = false) {
        for (const StateError& error : errors)
            notActionableStateToError[error.state] = error;
        for (const T state : EnumValues<T>()) {
            if (notActionableStateToError.emplace(state, StateError{state}).second && usesAllStates) {
                Logging::LogError("[ActionableButtonStateHandler]{0} - You probably forgot to add one or more error. "
                                  "One missing state: {1}.",
                                  TypeName(typeid(T)), EnumName(state));
            }
        }
    }

    /// Adds or removes a reason why the button can't be used. Returns whether the button can be used now.
    bool SetNotActionableState(T notActionableState, bool notActionable) {
        if (notActionable)
            notActionableStates.insert(notActionableState);
        else
            notActionableStates.erase(notActionableState);
        return notActionableStates.empty();
    }

    /// Returns the error that tells the player why the button can't be used now, or nothing if it can be used.
    std::optional<StateError> GetError() const {
        if (notActionableStates.empty())
            return std::nullopt;
        return notActionableStateToError.at(*notActionableStates.begin());
    }

private:
    std::set<T> notActionableStates;
    std::map<T, StateError> notActionableStateToError;
};

} // namespace Nuvo
