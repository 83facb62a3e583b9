#include "localserver/core/call.h"

#include "runtime/format.h"
#include "runtime/json.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

template <class T>
std::optional<T> Convert(const Value& parameter) {
    return parameter.IsText() ? TryParse<T>(parameter.AsText()) : parameter.TryAs<T>();
}

} // namespace

bool Call::Has(std::string_view name) const {
    return !request.parameters.Get(name).ToString().empty();
}

std::string Call::Text(std::string_view name) const {
    return Require(request.parameters.Get(name).TryAs<std::string>(), name);
}

int Call::Int(std::string_view name) const {
    return Require(Convert<int>(request.parameters.Get(name)), name);
}

int64_t Call::Long(std::string_view name) const {
    return Require(Convert<int64_t>(request.parameters.Get(name)), name);
}

bool Call::Bool(std::string_view name) const {
    return Require(Convert<bool>(request.parameters.Get(name)), name);
}

Value Call::ParsedJson(std::string_view name) const {
    return Require(Json::TryParse(Text(name)), name);
}

std::vector<int64_t> Call::Longs(std::string_view name) const {
    if (!Has(name))
        return {};
    const Value& parameter = request.parameters.Get(name);
    if (!parameter.IsList())
        return {Long(name)};
    std::vector<int64_t> numbers;
    for (const Value& item : parameter.AsList())
        numbers.push_back(Require(Convert<int64_t>(item), name));
    return numbers;
}

void Call::ForEach(std::string_view list, const std::function<void(int64_t)>& action) const {
    const std::vector<int64_t> numbers = Longs(list);
    size_t refusedCount = 0;
    for (const int64_t number : numbers) {
        try {
            action(number);
        } catch (const Refusal&) {
            if (++refusedCount == numbers.size())
                throw;
        }
    }
}

void Call::Expect(std::string_view name, const Value& actual) const {
    // A form has only texts.
    if (request.parameters.Get(name).ToString() != actual.ToString())
        throw Refusal("That has changed. Please try again.");
}

void Call::RefuseParameter(std::string_view name) {
    throw Refusal(Format("The parameter {0} is missing or malformed.", name));
}

void Call::RequireLogin() const {
    if (!userId)
        throw Refusal("Please log in again.", 401);
}

int Call::UserId() const {
    RequireLogin();
    return *userId;
}

} // namespace LocalServer
