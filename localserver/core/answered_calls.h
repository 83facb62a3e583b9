#pragma once

#include "localserver/core/game.h"

// A client that has lost an answer sends the call again, under the same "Idempotency-Key". It takes effect only once.

namespace LocalServer {

/// Gives a call that was served before its answer once more, with the player's state as it is by now. False for any
/// other.
bool AnswerAgain(Call& call);
/// For a call that must not be served twice, once its answer is complete.
void KeepAnswer(const Call& call);

} // namespace LocalServer
