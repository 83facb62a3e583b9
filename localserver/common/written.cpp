#include "localserver/common/written.h"

#include "runtime/format.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace LocalServer {

std::string Written(const Call& call, std::string_view name, int maxLength) {
    std::string text = WrittenIfAnything(call, name, maxLength);
    if (IsBlank(text))
        throw Refusal("Please write something first.");
    return text;
}

std::string WrittenIfAnything(const Call& call, std::string_view name, int maxLength) {
    std::string text = call.Text(name);
    // As the client's input fields count.
    if (Utf16Length(text) > maxLength)
        throw Refusal(Format("That is too long: no more than {0} characters, please.", maxLength));
    return text;
}

} // namespace LocalServer
