#pragma once

#include "tests/platform/scripted_network.h"

namespace Pellory {

/// A call that the client has sent. The functions that end it also run the next frame, in which the stores, their
/// observers and the caller are notified.
class SentCall {
public:
    explicit SentCall(std::shared_ptr<ScriptedTransfer> transfer) : transfer(std::move(transfer)) {}

    /// Returns the path without a leading slash.
    std::string Path() const;
    /// Returns the encoded parameters as they were sent, such as "land_id=4&level=2".
    std::string Body() const { return transfer->request.body.value_or(""); }
    /// Returns the decoded value of a parameter, or null if it was not sent. The values of a list are joined by commas.
    std::optional<std::string> Field(std::string_view name) const;

    void Answer(std::string_view json = "{}") const;
    /// Answers with an error that has this "exception" and these further members.
    void Refuse(const std::string& message, const DictionaryRef& members = {}) const;
    /// Ends the call as if the connection had been lost.
    void Drop() const;

private:
    void End(HttpResponse response) const;

    std::shared_ptr<ScriptedTransfer> transfer;
};

} // namespace Pellory
