#pragma once

#include "localserver/core/game.h"

// Saves the answers to calls, so that a repeated call doesn't take effect twice. If a client repeats a call because it
// hasn't received the answer, it sends the same "Idempotency-Key" header, and gets the saved answer.

namespace LocalServer {

/// Answers a repeated call with the saved answer. Members that were added with `Game::AddMember`, such as "resources",
/// get their current values. Returns false if no answer to the call has been saved.
bool AnswerIfRepeated(Call& call);
/// Saves the answer to a call, so that `AnswerIfRepeated` can repeat it. Must be called when the changes are in the
/// answer. Does nothing if the answer contains the "game_state", if the caller isn't logged in, or if the call has no
/// "Idempotency-Key".
void KeepAnswerForRepetition(const Call& call);

} // namespace LocalServer
