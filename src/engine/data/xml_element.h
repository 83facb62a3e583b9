#pragma once

#include "runtime/dictionary.h"

#include <string>
#include <vector>

namespace Engine {

/// An element of an XML file, with its place in the file.
struct XmlElement {
    /// Parses a file and returns its root element. Throws `DataError` with the file and line.
    static XmlElement Parse(std::string_view text, const std::string& fileName);

    /// Throws a `DataError` whose message begins with `place`.
    [[noreturn]] void Fail(const std::string& message) const;

    /// Returns the value of an attribute. Throws `DataError` if the attribute is missing.
    const std::string& Require(std::string_view attribute) const;

    std::string tag;
    Dictionary<std::string, std::string> attributes;
    std::vector<XmlElement> children;
    std::string text;
    /// The file and line, such as "views/shop.xml:12".
    std::string place;
};

} // namespace Engine
