#include "net/http_form.h"

#include "platform/network/url.h"

namespace Nuvo {

std::string EncodeForm(const DictionaryRef& data) {
    std::string body;
    const auto addField = [&](const std::string& name, const Value& value) {
        if (!body.empty())
            body += '&';
        body += Url::EscapeData(name) + '=' + Url::EscapeData(value.ToString());
    };
    for (const auto& [name, value] : data) {
        // A list becomes one field for each item, all with the same name.
        const ListRef items = value.IsList() ? value.AsList() : ListRef{value};
        for (const Value& item : items)
            addField(name, item);
    }
    return body;
}

} // namespace Nuvo
