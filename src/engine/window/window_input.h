#pragma once

#include "engine/math/vector.h"

union SDL_Event;
struct SDL_Keysym;

namespace Engine {

enum class Key;

/// A letter that is not Latin counts as what its place has on a Latin keyboard, so that the shortcuts work on any.
Key KeyOf(const SDL_Keysym& keysym);

/// Feeds `Input` from an event of the mouse, a finger or the keyboard, and ignores any other.
/// `windowSize` is in the units of mouse events, which on a dense display are not pixels.
/// It frees the text that a long composition brings, so an event can be fed only once.
void FeedInputFrom(const SDL_Event& event, Vector2 windowSize);

} // namespace Engine
