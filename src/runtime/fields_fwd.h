#pragma once

#include "runtime/namespaces.h"

namespace Engine {

/// A header that declares `static void Describe(Fields<T>& fields);` needs only this declaration, not `fields.h`.
template <class T>
class Fields;

class ReadContext;
class WriteContext;

} // namespace Engine
