#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The novelty that warns a player of drama at the door. Nobody comes before, neither to cause it nor to help.
constexpr int warningId = 923;

bool IsNeighbour(const Player& player);
std::vector<Player> AllNeighbours(State& state);
/// They take turns at each occasion.
Player NextNeighbour(State& state, const char* occasion);
std::vector<Player> NeighboursInCrewOf(const Player& player);
/// One who plays just now of each crew, for what its neighbours do for all of it.
std::vector<Player> OnePlayingOfEachCrew(State& state);

/// Makes a call as that player, which obeys the same rules and causes the same pushes as a client's.
void Perform(const Player& player, const std::string& path, const ValueDictionary& parameters);

/// Has a neighbour make a call after so many seconds. In a quiet world nothing comes of it.
void ScheduleDeed(const Player& neighbour, int seconds, const std::string& path, const ValueDictionary& parameters);

} // namespace LocalServer
