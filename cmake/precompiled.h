#pragma once

// The headers that nearly every file needs. Files still include what they use.

#include "runtime/event.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

#include <algorithm>
#include <chrono>
#include <coroutine>
#include <deque>
#include <filesystem>
#include <mutex>
#include <thread>
#include <variant>
