#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

bool IsNeighbour(const Player& player);
std::vector<Player> AllNeighbours(State& state);
/// Returns the neighbour whose turn it is to do a task. `counter` is the name under which the turns of this task are
/// counted.
Player NextNeighbour(State& state, const char* counter);
std::vector<Player> NeighboursInCrewOf(const Player& player);
/// Whether the player has unlocked the novelty that warns of attacks. Before this, neighbours don't start attacks on
/// the player's home, and don't help to defend it.
bool WasWarnedOfAttacks(const Player& player);
/// Returns one active player of each crew that has any, so that neighbours can do something once for each of these
/// crews.
std::vector<Player> OneActivePlayerPerCrew(State& state);

/// Makes a call as that player. It can be refused, like a call by a client, but the functions of `Game::AddReaction`
/// don't follow it.
void Perform(const Player& player, const std::string& path, const DictionaryRef& parameters);

/// Makes a neighbour send a call after this number of seconds. Does nothing in a quiet world.
void ScheduleDeed(const Player& neighbour, int seconds, const std::string& path, const DictionaryRef& parameters);

} // namespace LocalServer
