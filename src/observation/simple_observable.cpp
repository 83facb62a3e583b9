#include "observation/simple_observable.h"

#include "foundation/logging/logging.h"

namespace Nuvo {

void LogObserverFailure(const std::exception& error, bool isCallbackSet, std::initializer_list<Value> arguments) {
    static constexpr std::array patternsByArity{
        "Error calling observer callback {0}\n{1}",
        "Error calling observer callback (first:{2}) {0}\n{1}",
        "Error calling observer callback (first:{2}, second:{3}) {0}\n{1}",
    };
    if (!isCallbackSet) {
        Logging::LogError("Attempted to call null observer callback");
        return;
    }
    // `Get` returns null for an argument that the observer doesn't have. The pattern then doesn't contain it.
    const ListRef values(arguments);
    Logging::LogException(error, patternsByArity.at(arguments.size()), error, StackTraceOf(error), values.Get(0),
                          values.Get(1));
}

} // namespace Nuvo
