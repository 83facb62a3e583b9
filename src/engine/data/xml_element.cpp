/*
 * Turns XML text into a tree of elements that hold their own copies of names, attributes and
 * texts, so the pugixml document is needed only while parsing. `Parse` lets pugixml read the text,
 * and one `Converter` then walks the nodes in document order and counts lines as it goes. Syntax
 * errors and broken rules both end as a `DataError` with a place.
 */
#include "engine/data/xml_element.h"

#include <pugixml.hpp>

#include <algorithm>

namespace Engine {
namespace {

// Bounds the recursion of `Convert`. The root has depth 0, so 65 nested levels pass and the 66th
// fails.
constexpr int maxDepth = 64;

class Converter {
public:
    Converter(std::string_view text, const std::string& fileName) : text(text), fileName(fileName) {}

    /// Returns the file and line for an offset in the text. The offsets of successive calls must rise, because each
    /// call only counts the lines since the previous offset.
    std::string PlaceOf(std::ptrdiff_t offset) {
        // An offset below `counted`, such as the -1 that pugixml gives if it has none, would make
        // the range below invalid. It yields the previous line instead.
        offset = std::clamp(offset, counted, std::ssize(text));
        line += std::count(text.begin() + counted, text.begin() + offset, '\n');
        counted = offset;
        return fileName + ":" + std::to_string(line);
    }

    XmlElement Convert(pugi::xml_node source, int depth) {
        // Takes the place before converting the children, whose offsets are larger. `child_value`
        // returns the first piece of text, so text after a child element isn't included.
        XmlElement element{.tag = source.name(), .text = source.child_value(), .place = PlaceOf(source.offset_debug())};
        if (depth > maxDepth)
            element.Fail("nested too deeply");
        for (const pugi::xml_attribute attribute : source.attributes()) {
            // pugixml accepts repeated attributes, so they are refused here.
            if (!element.attributes.TryAdd(attribute.name(), attribute.value()))
                element.Fail("'" + std::string(attribute.name()) + "' is given twice");
        }
        for (const pugi::xml_node child : source.children()) {
            if (child.type() == pugi::node_element)
                element.children.push_back(Convert(child, depth + 1));
        }
        return element;
    }

private:
    std::string_view text;
    const std::string& fileName;
    std::ptrdiff_t counted = 0;
    std::ptrdiff_t line = 1;
};

} // namespace

XmlElement XmlElement::Parse(std::string_view text, const std::string& fileName) {
    Converter converter(text, fileName);
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(
        text.data(), text.size(), pugi::parse_default | pugi::parse_trim_pcdata, pugi::encoding_utf8);
    if (!result)
        throw DataError(converter.PlaceOf(result.offset) + ": " + result.description());
    // `parse_default` drops comments, so one after the root doesn't count as a second element.
    if (const pugi::xml_node second = document.document_element().next_sibling())
        throw DataError(converter.PlaceOf(second.offset_debug()) + ": a file has only one root element");
    return converter.Convert(document.document_element(), /*depth=*/0);
}

void XmlElement::Fail(const std::string& message) const {
    throw DataError(place + ": " + message);
}

const std::string& XmlElement::Require(std::string_view attribute) const {
    const std::string* value = attributes.Find(attribute);
    if (!value)
        Fail("<" + tag + "> needs '" + std::string(attribute) + "'");
    return *value;
}

} // namespace Engine
