#include "localserver/players/names.h"

#include "localserver/common/written.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"
#include "runtime/regex.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int maxNameLength = 20;

bool IsWord(const std::string& name) {
    static const Regex word(R"(^\w+$)");
    return word.IsMatch(name);
}

bool IsTaken(State& state, const std::string& name, int userId) {
    return std::ranges::any_of(Player::All(state), [&](const Player& other) {
        return other.Id() != userId && !HasLeft(other) &&
               ToLower(other["user"].Get("username").ToString()) == ToLower(name);
    });
}

} // namespace

std::string NewName(const Call& call, std::string_view parameter, int userId) {
    std::string name = WrittenName(call, parameter, maxNameLength);
    if (!IsWord(name))
        throw Refusal("A name takes letters and digits only.");
    if (IsTaken(call.state, name, userId))
        throw Refusal("Somebody else goes by that name.");
    return name;
}

std::string SpareName(State& state, int userId) {
    std::string name;
    for (int number = userId; name.empty() || IsTaken(state, name, userId); ++number)
        name = Format("Player{0}", number);
    return name;
}

} // namespace LocalServer
