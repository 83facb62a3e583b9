#include "localserver/core/call.h"

#include "runtime/format.h"
#include "runtime/hash_set.h"
#include "runtime/json.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

#include <climits>

namespace LocalServer {
namespace {

template <class T>
std::optional<T> ConvertParameter(const Value& parameter) {
    return parameter.IsText() ? TryParse<T>(parameter.AsText()) : parameter.TryAs<T>();
}

void RequireAtMost(int count, int maxCount) {
    if (count > maxCount)
        throw Refusal(Format("You've chosen too many things. Choose {0} at most.", maxCount));
}

/// Refuses the call if the value is or contains a text that is too long, or a list or dictionary that has too many
/// items.
void RequireLimits(const Value& value, int maxLength) {
    if (value.IsText() && Utf16Length(value.AsText()) > maxLength)
        throw Refusal(Format("This text is too long. Please write {0} characters at most.", maxLength));
    if (value.IsList()) {
        RequireAtMost(value.AsList().Count(), Call::longestList);
        for (const Value& item : value.AsList())
            RequireLimits(item, maxLength);
    }
    if (value.IsDictionary()) {
        RequireAtMost(value.AsDictionary().Count(), Call::longestList);
        for (const auto& [key, member] : value.AsDictionary()) {
            RequireLimits(key, maxLength);
            RequireLimits(member, maxLength);
        }
    }
}

} // namespace

const Value& Call::Parameter(std::string_view name, int maxLength) const {
    const Value& parameter = request.parameters.Get(name);
    RequireLimits(parameter, maxLength);
    return parameter;
}

bool Call::Has(std::string_view name) const {
    const Value& parameter = request.parameters.Get(name);
    return !parameter.IsNull() && parameter != Value("");
}

std::string Call::Text(std::string_view name, int maxLength) const {
    return Require(Parameter(name, maxLength).TryAs<std::string>(), name);
}

int Call::Int(std::string_view name) const {
    return Require(ConvertParameter<int>(Parameter(name)), name);
}

int64_t Call::Long(std::string_view name) const {
    return Require(ConvertParameter<int64_t>(Parameter(name)), name);
}

bool Call::Bool(std::string_view name) const {
    return Require(ConvertParameter<bool>(Parameter(name)), name);
}

Value Call::ParsedJson(std::string_view name) const {
    // The text itself needs no limit, since the size of a request is limited. The values in it are checked below.
    Value parsed = Require(Json::TryParse(Text(name, INT_MAX)), name);
    RequireLimits(parsed, longestText);
    return parsed;
}

std::vector<int64_t> Call::Longs(std::string_view name, int maxCount) const {
    if (!Has(name))
        return {};
    const Value& parameter = request.parameters.Get(name);
    if (!parameter.IsList())
        return {Long(name)};
    HashSet<int64_t> numbers; // Leaves out duplicates.
    for (const Value& item : parameter.AsList())
        numbers.Add(Require(ConvertParameter<int64_t>(item), name));
    RequireAtMost(numbers.Count(), maxCount);
    return numbers.ToVector();
}

void Call::TryForEach(std::string_view parameter, const std::function<void(int64_t)>& action) const {
    const std::vector<int64_t> numbers = Longs(parameter);
    size_t refusedCount = 0;
    for (const int64_t number : numbers) {
        try {
            action(number);
        } catch (const Refusal&) {
            // Refuses the call only if the action has refused every number.
            if (++refusedCount == numbers.size())
                throw;
        }
    }
}

void Call::Expect(std::string_view name, const Value& actual) const {
    // Compares the values as texts, because calls over HTTP contain numbers as texts.
    if (Parameter(name).ToString() != actual.ToString())
        throw Refusal("Something on this screen has changed in the meantime. Please try again.");
}

void Call::RefuseParameter(std::string_view name) {
    throw Refusal(Format(
        "Something went wrong in the game. Please restart it and try again. (Error: invalid parameter {0})", name));
}

void Call::RequireLogin() const {
    if (!userId)
        throw Refusal("Please log in again.", 401);
}

int Call::UserId() const {
    RequireLogin();
    return *userId;
}

void Call::DropNullsAtLogin(const DictionaryRef& rows) const {
    // Only the answer to a login contains an access token. At any other time, the nulls tell the client which rows it
    // must remove.
    const bool isLogin = answer.Contains("access_token");
    if (!isLogin)
        return;
    for (const std::string& id : rows.Keys()) {
        if (rows.At(id).IsNull())
            rows.Remove(id);
    }
}

} // namespace LocalServer
