#pragma once

#include "tests/platform/scripted_network.h"

namespace Pellory {

/// A call that the client has made. Each way of ending it also runs the frame in which the stores,
/// their observers and the caller hear of that; the clock stands still meanwhile.
class SentCall {
public:
    explicit SentCall(std::shared_ptr<ScriptedTransfer> transfer) : transfer(std::move(transfer)) {}

    /// As the caller wrote it, without a leading slash.
    std::string Path() const;
    /// The encoded form.
    std::string Body() const { return transfer->request.body.value_or(""); }
    /// Decoded; the values of a list are joined by commas. Nothing when the field was not sent.
    std::optional<std::string> Field(std::string_view name) const;

    void Answer(std::string_view json = "{}") const;
    /// An error answer with that "exception", and with further members.
    void Refuse(const std::string& message, const ValueDictionary& members = {}) const;
    /// A failure of the transport.
    void Drop() const;

private:
    void End(HttpResponse response) const;

    std::shared_ptr<ScriptedTransfer> transfer;
};

} // namespace Pellory
