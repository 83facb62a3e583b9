#pragma once

#include "localserver/core/game.h"

// When a client has not received the answer to a call, it sends the call again with the same "Idempotency-Key" header.
// The call must not take effect twice, so its answer is kept and given again.

namespace LocalServer {

/// Answers a repeated call like the first time, but with the current values of the player's members. Returns false for
/// a call that has not been answered before.
bool AnswerAgain(Call& call);
/// Saves the complete answer of a call, so that `AnswerAgain` can repeat it. Does nothing for a login, or without a
/// key.
void KeepAnswer(const Call& call);

} // namespace LocalServer
