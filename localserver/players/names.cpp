/*
 * Checks, finds and makes up player names. The feature puts each name in lower case on the
 * player's card, and both the check for taken names and the search compare against these cards, so
 * they must lower their own text first. A new name is cleaned, then checked for its form, then for
 * being taken.
 */
#include "localserver/players/names.h"

#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "runtime/format.h"
#include "runtime/regex.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int maxNameLength = 20;
constexpr size_t maxPlayersFound = 20;
constexpr const char* lowerCaseNameKey = "name";

bool IsSingleWord(const std::string& name) {
    static const Regex word(R"(^\w+$)");
    return word.IsMatch(name);
}

bool IsTaken(State& state, const std::string& name, int userId) {
    // Skips the player's own card, so that they can keep their name or change only its case, such
    // as "hazel" to "Hazel".
    return std::ranges::any_of(state.Cards(), [&, wanted = Value(ToLower(name))](const auto& entry) {
        return entry.first != userId && entry.second.Get(lowerCaseNameKey) == wanted;
    });
}

const Feature feature([](Game& game) {
    game.AddToCard(lowerCaseNameKey,
                   [](const Player& player) { return ToLower(player["user"].Get("username").ToString()); });
});

} // namespace

std::string RequireNewName(const Call& call, std::string_view parameter, int userId) {
    std::string name = NameWithoutInvisibleCharacters(call, parameter, maxNameLength);
    if (!IsSingleWord(name))
        throw Refusal("Your name can only have letters and digits.");
    if (IsTaken(call.state, name, userId))
        throw Refusal("Somebody else already has this name. Please choose another one.");
    return name;
}

std::vector<Player> FindByName(const Player& searcher, const std::string& name) {
    const std::string wanted = ToLower(Trim(name));
    std::vector<Player> found;
    // Every name contains the empty text, so a blank search would otherwise find arbitrary
    // players.
    if (wanted.empty())
        return found;
    for (const auto& [id, card] : searcher.state.Cards()) {
        if (id != searcher.Id() && found.size() < maxPlayersFound &&
            Contains(card.Get(lowerCaseNameKey).ToString(), wanted))
            found.emplace_back(searcher.state, id);
    }
    return found;
}

std::string UnusedName(State& state, int userId) {
    std::string name;
    // The empty name forces the first pass. User 57 gets "Player57", or "Player58" if somebody
    // else has that.
    for (int number = userId; name.empty() || IsTaken(state, name, userId); ++number)
        name = Format("Player{0}", number);
    return name;
}

} // namespace LocalServer
