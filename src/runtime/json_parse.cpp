#include "runtime/json.h"
#include "runtime/json_reader.h"

#include <simdjson.h>

namespace Engine {
namespace {

namespace dom = simdjson::dom;

Value ToValue(dom::element element);

Value ToDictionary(dom::object source) {
    const DictionaryRef dictionary;
    dictionary.Entries().Reserve(source.size());
    for (const auto [key, member] : source)
        dictionary.Entries().Set(key, ToValue(member));
    return dictionary;
}

Value ToList(dom::array source) {
    std::vector<Value> items;
    items.reserve(source.size());
    for (const dom::element item : source)
        items.push_back(ToValue(item));
    return ListRef(std::move(items));
}

Value ToValue(dom::element element) {
    switch (element.type()) {
    case dom::element_type::OBJECT: return ToDictionary(element.get_object().value_unsafe());
    case dom::element_type::ARRAY: return ToList(element.get_array().value_unsafe());
    case dom::element_type::STRING: return element.get_string().value_unsafe();
    case dom::element_type::UINT64: return element.get_uint64().value_unsafe();
    case dom::element_type::DOUBLE: return element.get_double().value_unsafe();
    case dom::element_type::BOOL: return element.get_bool().value_unsafe();
    case dom::element_type::INT64: {
        const int64_t number = element.get_int64().value_unsafe();
        // `Int32` is the kind of an `int`. Some code checks for this kind, for example to recognise an index.
        return std::in_range<int32_t>(number) ? Value(static_cast<int32_t>(number)) : Value(number);
    }
    default: return {};
    }
}

} // namespace

Value Json::Parse(std::string_view text, std::string_view sourceName) {
    dom::parser parser;
    dom::element root;
    const bool isParsed = !text.empty() && parser.allocate(text.size(), maxDepth) == simdjson::SUCCESS &&
                          parser.parse(text.data(), text.size()).get(root) == simdjson::SUCCESS;
    if (isParsed)
        return ToValue(root);

    // simdjson has rejected the text, perhaps only because of invalid Unicode. So this parses the text again with
    // `JsonReader`, which replaces the invalid characters. If the text has another error, `JsonReader` throws an
    // exception with the line and column.
    JsonReader reader(text, std::string(sourceName));
    Value value = reader.ReadValue();
    reader.ExpectEnd();
    return value;
}

std::optional<Value> Json::TryParse(std::string_view text) {
    try {
        return std::optional<Value>(std::in_place, Parse(text));
    } catch (const DataError&) {
        return {};
    }
}

const Value* Json::Select(const Value& root, std::string_view path) {
    if (!root.IsDictionary())
        return nullptr;
    const size_t dot = path.find('.');
    const Value* member = root.AsDictionary().Find(path.substr(0, dot));
    return member && dot != std::string_view::npos ? Select(*member, path.substr(dot + 1)) : member;
}

} // namespace Engine
