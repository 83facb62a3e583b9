#include "net/spoilt_rows.h"

#include "foundation/logging/logging.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Removes the first part of the path with which `errorText` begins, and returns this part. For
/// "heroes.12.rarity: expected a number", this is "heroes", and `length` is 6.
std::string_view TakePathStep(std::string_view& errorText, size_t length) {
    const std::string_view step = errorText.substr(0, length);
    errorText.remove_prefix(std::min(length + 1, errorText.size()));
    return step;
}

/// Returns the member in which an error occurred, or null if `members` doesn't contain it. The error message
/// `errorText` begins with the member's name: for "heroes.12.rarity: expected a number", this is "heroes". The name
/// itself may contain dots.
const DictionaryRef::value_type* MemberAt(const DictionaryRef& members, std::string_view errorText) {
    for (const auto& member : members) {
        if (errorText.starts_with(member.key) && errorText.find_first_of(".:", member.key.size()) == member.key.size())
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

/// Removes the outermost row in which the error occurred. In a dictionary, only records whose key is an id count as
/// rows; see `IsId`. Returns false if there is no such row.
bool RemoveRow(Value data, std::string_view errorText) {
    while (data.IsDictionary()) {
        const DictionaryRef members = data.AsDictionary();
        const auto* member = MemberAt(members, errorText);
        if (!member)
            return false;
        if (IsId(member->key) && ContainsRecords(members))
            return members.Remove(std::string(member->key));
        TakePathStep(errorText, member->key.size());
        data = Value(member->value);
    }
    const std::optional<int> index = TryParse<int>(TakePathStep(errorText, errorText.find_first_of(".:")));
    if (!data.IsList() || !index || !ContainsRecords(data.AsList().Items()))
        return false;
    data.AsList().RemoveAt(*index);
    return true;
}

} // namespace

bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& readError) {
    std::string_view errorText = readError.what();
    if (!errorText.starts_with(path))
        return false;
    if (!path.empty())
        TakePathStep(errorText, path.size());
    if (!RemoveRow(data, errorText))
        return false;
    Logging::LogError("Left out a row that cannot be read. {0}", readError);
    return true;
}

} // namespace Nuvo
