#include "net/spoilt_rows.h"

#include "foundation/logging/logging.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Removes the first part of the path with which the error message `place` begins, and returns this part. For
/// "heroes.12.rarity: expected a number", this is "heroes", and `length` is 6.
std::string_view TakeStep(std::string_view& place, size_t length) {
    const std::string_view step = place.substr(0, length);
    place.remove_prefix(std::min(length + 1, place.size()));
    return step;
}

/// Returns the member in which an error occurred, or null if `members` doesn't contain it. The error message `place`
/// begins with the member's name: for "heroes.12.rarity: expected a number", this is "heroes". The name itself may
/// contain dots.
const ValueDictionary::value_type* MemberAt(const ValueDictionary& members, std::string_view place) {
    for (const auto& member : members) {
        if (place.starts_with(member.key) && place.find_first_of(".:", member.key.size()) == member.key.size())
            return &member;
    }
    return nullptr;
}

/// Whether the list or dictionary contains records, rather than plain values such as numbers.
bool HoldsRecords(const std::vector<Value>& values) {
    return std::ranges::any_of(values, &Value::IsDictionary);
}

bool HoldsRecords(const ValueDictionary& members) {
    return std::ranges::any_of(members, [](const auto& member) { return member.value.IsDictionary(); });
}

/// Whether the key looks like an id, such as "12", "-1" or "(220, 4)". A key that begins with a letter counts as the
/// name of a record's field, although some ids begin with a letter, too.
bool IsId(std::string_view key) {
    return !key.empty() && std::isalpha(static_cast<unsigned char>(key[0])) == 0;
}

/// Removes the outermost row in which the error at `place` occurred. In a dictionary, only records whose key is an id
/// count as rows; see `IsId`. Returns false if there is no such row.
bool RemoveRow(Value data, std::string_view place) {
    while (data.IsDictionary()) {
        const ValueDictionary members = data.AsDictionary();
        const auto* member = MemberAt(members, place);
        if (!member)
            return false;
        if (IsId(member->key) && HoldsRecords(members))
            return members.Remove(std::string(member->key));
        TakeStep(place, member->key.size());
        data = Value(member->value);
    }
    const std::optional<int> index = TryParse<int>(TakeStep(place, place.find_first_of(".:")));
    if (!data.IsList() || !index || !HoldsRecords(data.AsList().Items()))
        return false;
    data.AsList().RemoveAt(*index);
    return true;
}

} // namespace

bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& fault) {
    std::string_view place = fault.what();
    if (!place.starts_with(path))
        return false;
    if (!path.empty())
        TakeStep(place, path.size());
    if (!RemoveRow(data, place))
        return false;
    Logging::LogError("Left out a row that cannot be read. {0}", fault);
    return true;
}

} // namespace Nuvo
