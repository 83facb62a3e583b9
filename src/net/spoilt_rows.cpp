#include "net/spoilt_rows.h"

#include "foundation/logging/logging.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Returns `pathAndMessage` without `path`, with which it begins, and without the dot or colon after it. For
/// "heroes.12.rarity: expected a number" and the path "heroes", this is "12.rarity: expected a number".
std::string_view TextAfterPath(std::string_view pathAndMessage, std::string_view path) {
    return pathAndMessage.substr(std::min(path.size() + 1, pathAndMessage.size()));
}

/// Returns the member in which an error occurred, or null if `members` doesn't contain it. The error message
/// `pathAndMessage` begins with the member's name: for "heroes.12.rarity: expected a number", this is "heroes". The
/// name itself may contain dots.
const DictionaryRef::value_type* FindFirstMemberOfPath(const DictionaryRef& members, std::string_view pathAndMessage) {
    for (const auto& member : members) {
        if (!pathAndMessage.starts_with(member.key))
            continue;
        const std::string_view rest = pathAndMessage.substr(member.key.size());
        const bool isWholeName = rest.starts_with('.') || rest.starts_with(':');
        if (isWholeName)
            return &member;
    }
    return nullptr;
}

/// Whether the list or dictionary contains records, rather than plain values such as numbers.
bool ContainsRecords(const std::vector<Value>& values) {
    return std::ranges::any_of(values, &Value::IsDictionary);
}

bool ContainsRecords(const DictionaryRef& members) {
    return std::ranges::any_of(members, [](const auto& member) { return member.value.IsDictionary(); });
}

/// Whether the key looks like an id, such as "12", "-1" or "(220, 4)". A key that begins with a letter counts as the
/// name of a record's field, although some ids begin with a letter, too.
bool IsId(std::string_view key) {
    return !key.empty() && std::isalpha(static_cast<unsigned char>(key[0])) == 0;
}

/// Removes the outermost row in which the error occurred. `pathAndMessage` begins with the path inside `data`, as in
/// "heroes.12.rarity: expected a number". In a dictionary, only entries whose key is an id count as rows; see `IsId`.
/// Returns false if it finds no such row.
bool RemoveRow(Value data, std::string_view pathAndMessage) {
    while (data.IsDictionary()) {
        const DictionaryRef members = data.AsDictionary();
        const auto* member = FindFirstMemberOfPath(members, pathAndMessage);
        if (!member)
            return false;
        if (IsId(member->key) && ContainsRecords(members))
            return members.Remove(std::string(member->key));
        pathAndMessage = TextAfterPath(pathAndMessage, member->key);
        data = Value(member->value);
    }
    // `data` is now the first value on the path that isn't a dictionary. If it is a list with records, its items are
    // the rows.
    const std::string_view step = pathAndMessage.substr(0, pathAndMessage.find_first_of(".:"));
    const std::optional<int> index = TryParse<int>(step);
    if (!data.IsList() || !index || !ContainsRecords(data.AsList().Items()))
        return false;
    data.AsList().RemoveAt(*index);
    return true;
}

} // namespace

bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& readError) {
    // Usually, the text of the error begins with the path of the value that couldn't be read.
    std::string_view pathAndMessage = readError.what();
    if (!pathAndMessage.starts_with(path))
        return false;
    // `RemoveRow` expects the path inside `data`, so this removes `path`.
    if (!path.empty())
        pathAndMessage = TextAfterPath(pathAndMessage, path);
    if (!RemoveRow(data, pathAndMessage))
        return false;
    Logging::LogError("Left out a row that cannot be read. {0}", readError);
    return true;
}

} // namespace Nuvo
