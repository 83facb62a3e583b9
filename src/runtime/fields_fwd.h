#pragma once

#include "runtime/namespaces.h"

namespace Engine {

/// All that a header needs to declare `static void Describe(Fields<T>& fields);`.
template <class T>
class Fields;

class ReadContext;
class WriteContext;

} // namespace Engine
