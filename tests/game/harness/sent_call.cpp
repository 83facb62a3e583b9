/*
 * Reads what the client put into a captured request, and ends that request with a success, a
 * refusal or a lost connection. Each ending goes through `End`, which hands over the response and
 * then runs one frame, so a test can check the effects on its next line.
 */
#include "tests/game/harness/sent_call.h"

#include "engine/frame/frame_loop.h"
#include "runtime/json.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

// A "%" must be followed by two hex digits: "%5B" becomes "[".
std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%') {
            plain += static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

} // namespace

std::string SentCall::Path() const {
    return transfer->request.url.path.substr(1);
}

std::optional<std::string> SentCall::Field(std::string_view name) const {
    std::vector<std::string> values;
    for (const std::string& field : Split(Body(), "&", SplitOptions::RemoveEmpty)) {
        // The body is split before it is decoded, so an encoded "&" or "=" inside a value doesn't
        // cut it.
        if (const std::vector<std::string> halves = Split(field, "="); Unescape(halves.at(0)) == name)
            values.push_back(Unescape(halves.at(1)));
    }
    return values.empty() ? std::nullopt : std::optional(Join(values, ","));
}

void SentCall::Answer(std::string_view json) const {
    End({.status = 200, .body = std::string(json)});
}

void SentCall::Refuse(const std::string& message, const DictionaryRef& members) const {
    // Works on a clone, so that the caller's dictionary doesn't gain an "exception".
    const DictionaryRef answer = members.Clone();
    answer["exception"] = message;
    End({.status = 400, .body = Json::Write(answer)});
}

void SentCall::Drop() const {
    End({.outcome = HttpOutcome::Error, .error = "Connection lost"});
}

void SentCall::End(HttpResponse response) const {
    transfer->End(std::move(response));
    FrameLoop::RunFrame();
}

} // namespace Pellory
