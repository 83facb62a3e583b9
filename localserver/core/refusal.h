#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

/// Ends a call with an error answer that contains the message, and undoes the changes that the call has made.
struct Refusal : Error {
    explicit Refusal(const std::string& message, int status = 400) : Error(message), status(status) {}
    /// Adds further members to the answer: `Refusal("That plot is taken.", {{"nearest_plot", id}})`.
    Refusal(const std::string& message, DictionaryRef members, int status = 400)
        : Error(message), status(status), members(std::move(members)) {}

    int status;
    DictionaryRef members;
};

} // namespace LocalServer
