#pragma once

#include "runtime/console.h"

namespace Engine {

/// Called on whichever thread wrote the line.
using ConsoleListener = void (*)(const std::string& line, LogType type);

/// The one listener, or null, hears every line that the console's writer gets.
void SetConsoleListener(ConsoleListener listener);

} // namespace Engine
