#include "runtime/enum_names.h"

#include "runtime/text.h"

#include <algorithm>

namespace Engine {
namespace {

int32_t ParseLiteral(const std::string& literal, const std::string& typeNameForError) {
    char* end = nullptr;
    const long long value = std::strtoll(literal.c_str(), &end, 0);
    if (literal.empty() || *end != '\0')
        throw ArgumentError(typeNameForError + ": '" + literal + "' is not an integer literal");
    return static_cast<int32_t>(value);
}

/// Returns the name in lower case and without underscores. This works only for ASCII, but all names of members are
/// ASCII.
std::string WithoutCaseAndUnderscores(std::string_view name) {
    std::string plainName;
    for (const unsigned char c : name) {
        if (c != '_')
            plainName += static_cast<char>(std::tolower(c));
    }
    return plainName;
}

} // namespace

EnumNames::EnumNames(std::string_view typeName, std::string_view declaration) : typeName(typeName) {
    // With 32 bits, this would overflow after a member with the value `INT32_MAX`.
    int64_t nextValue = 0;
    for (const std::string& item : Split(ReplaceAll(declaration, " ", ""), ",", SplitOptions::RemoveEmpty)) {
        const size_t equals = item.find('=');
        if (equals != std::string::npos)
            nextValue = ParseLiteral(item.substr(equals + 1), /*typeNameForError=*/this->typeName);
        members.push_back({item.substr(0, equals), static_cast<int32_t>(nextValue++)});
    }
}

bool EnumNames::IsDefined(int32_t value) const {
    return std::ranges::find(members, value, &Member::value) != members.end();
}

std::string EnumNames::NameOf(int32_t value) const {
    const auto member = std::ranges::find(members, value, &Member::value);
    return member == members.end() ? std::to_string(value) : member->name;
}

std::optional<int32_t> EnumNames::ValueOf(std::string_view name) const {
    if (const auto exact = std::ranges::find(members, name, &Member::name); exact != members.end())
        return exact->value;
    const std::string plainName = WithoutCaseAndUnderscores(name);
    for (const Member& member : members) {
        if (WithoutCaseAndUnderscores(member.name) == plainName)
            return member.value;
    }
    return std::nullopt;
}

} // namespace Engine
