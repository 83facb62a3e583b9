#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Encodes a call's parameters as the body of a form. A list becomes one field for each item. A dictionary, or a list
/// inside a list, becomes JSON text.
std::string EncodeForm(const DictionaryRef& data);

} // namespace Nuvo
