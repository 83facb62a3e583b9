/*
 * Wraps an address that can be opened in a list of one argument.
 */
#include "game/common/ui/page_link.h"

#include "platform/device/url_opener.h"

namespace Pellory {

Value PageLink(const std::string& url) {
    return UrlOpener::HasPage(url) ? Value(ListRef{url}) : Value();
}

} // namespace Pellory
