#pragma once

#include "runtime/dictionary.h"

#include <string>
#include <vector>

namespace Engine {

/// An element of a data file, which knows where it was written.
struct XmlElement {
    /// The root element. Throws `DataError` with the file and line.
    static XmlElement Parse(std::string_view text, const std::string& fileName);

    /// Throws a `DataError` that begins with `place`.
    [[noreturn]] void Fail(const std::string& message) const;

    /// Fails when the attribute is missing.
    const std::string& Require(std::string_view attribute) const;

    std::string tag;
    Dictionary<std::string, std::string> attributes;
    std::vector<XmlElement> children;
    std::string text;
    /// As in "views/shop.xml:12".
    std::string place;
};

} // namespace Engine
