/*
 * Makes neighbours act by serving calls in their name, and picks which neighbours or players take
 * part. A deed either runs at once through `Perform`, or `ScheduleDeed` stores its path and
 * parameters in an event, whose handler later passes them to `Perform`. The neighbours are the
 * keys of the "neighbours" setting, which are player ids written as text.
 */
#include "localserver/cast/deeds.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/research/requirements.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* deedEvent = "deed";
/// The novelty that warns the player of the first attack.
constexpr int attackWarningId = 923;

const Feature feature([](Game& game) {
    // The two keys read here must match those that `ScheduleDeed` writes.
    game.AddEvent(deedEvent, [](const Player& neighbour, const DictionaryRef& arguments) {
        Perform(neighbour, arguments.At("path").AsText(), arguments.At("parameters").AsDictionary());
    });
});

} // namespace

bool IsNeighbour(const Player& player) {
    return World::Setting("neighbours").AsDictionary().Contains(ToText(player.Id()));
}

std::vector<Player> AllNeighbours(State& state) {
    std::vector<Player> neighbours;
    for (const std::string& id : World::Setting("neighbours").AsDictionary().Keys())
        neighbours.emplace_back(state, std::stoi(id));
    return neighbours;
}

Player NextNeighbour(State& state, const char* counter) {
    const std::vector<std::string> ids = World::Setting("neighbours").AsDictionary().Keys();
    // The counter wraps around the list: with 4 ids, the numbers 3, 4 and 5 pick the indexes 3, 0
    // and 1. The setting must hold at least one neighbour, because the remainder is undefined for
    // a size of 0.
    return {state, std::stoi(ids[state.NextNumber(counter) % ids.size()])};
}

bool WasWarnedOfAttacks(const Player& player) {
    return LevelOf(player, attackWarningId) > 0;
}

std::vector<Player> NeighboursInCrewOf(const Player& player) {
    std::vector<Player> mates = CrewmatesOf(player);
    std::erase_if(mates, std::not_fn(IsNeighbour));
    return mates;
}

std::vector<Player> OneActivePlayerPerCrew(State& state) {
    std::vector<Player> onePerCrew;
    std::set<int> seenCrews;
    for (const Player& player : Player::Playing(state)) {
        const std::optional<int> crewId = CrewIdOf(player);
        // `second` is true only when the id was new to the set. A player without a crew is skipped
        // before anything is inserted.
        const bool isFirstOfCrew = crewId && seenCrews.insert(*crewId).second;
        if (isFirstOfCrew)
            onePerCrew.push_back(player);
    }
    return onePerCrew;
}

void Perform(const Player& player, const std::string& path, const DictionaryRef& parameters) {
    const Request request{.method = "POST", .path = WithoutLeadingSlash(path), .parameters = parameters};
    Call call(request, player.state, player.Id());
    player.state.game.Serve(call);
}

void ScheduleDeed(const Player& neighbour, int seconds, const std::string& path, const DictionaryRef& parameters) {
    // This is checked only when the deed is scheduled, not when its event takes place.
    if (!neighbour.state.isQuiet)
        neighbour.Schedule(neighbour.Now() + seconds, deedEvent, {{"path", path}, {"parameters", parameters}});
}

} // namespace LocalServer
