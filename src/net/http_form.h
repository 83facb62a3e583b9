#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// A call's parameters as a form-encoded body. A list becomes one field for each item, and a list or
/// dictionary inside it becomes JSON text.
std::string EncodeForm(const ValueDictionary& data);

} // namespace Nuvo
