#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

#include <map>
#include <set>

namespace Nuvo {

/// What the player is told when `state` blocks a button.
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

/// Keeps the reasons, values of `T`, why a button may not be acted on. The least value comes first.
template <NamedEnum T>
class ActionableButtonStateHandler {
public:
    using StateError = NotActionableStateError<T>;

    /// A state without an error gets the default one, which with `usesAllStates` is logged as a fault.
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

    /// Returns whether the button is actionable now.
    bool SetNotActionableState(T notActionableState, bool notActionable) {
        if (notActionable)
            notActionableStates.insert(notActionableState);
        else
            notActionableStates.erase(notActionableState);
        return notActionableStates.empty();
    }

    /// Of the first reason that is set.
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
