/*
 * Pairs the string keys of a lobby record with its members.
 */
#include "game/home/records/lobby.h"

#include "runtime/fields.h"

namespace Pellory {

void Lobby::Describe(Fields<Lobby>& fields) {
    fields.Add("name", &Lobby::name).Add("displayed_asset", &Lobby::displayedAsset);
}

} // namespace Pellory
