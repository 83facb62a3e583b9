#pragma once

#include "runtime/console.h"

namespace Engine {

/// A function that receives the lines of the log. It is called on the thread that wrote the line.
using ConsoleListener = void (*)(const std::string& line, LogType type);

/// Sets the function that receives every line which the console writes. It replaces the previous function. Null removes
/// it.
void SetConsoleListener(ConsoleListener listener);

} // namespace Engine
