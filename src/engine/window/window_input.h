#pragma once

#include "engine/math/vector.h"

union SDL_Event;
struct SDL_Keysym;

namespace Engine {

enum class Key;

/// Returns the key of an event, or `None` if the game doesn't use that key. On a keyboard without Latin letters, a
/// letter key counts as the one at the same place on a Latin keyboard, so that shortcuts work.
Key KeyOf(const SDL_Keysym& keysym);

/// Passes an event of the mouse, a finger or the keyboard to `Input`. `pictureSize` is the size of the area where the
/// game is drawn, in the same units as the mouse positions in `event`. Pass each event only once, because this function
/// may free its text.
void FeedInputFrom(const SDL_Event& event, Vector2 pictureSize);

} // namespace Engine
