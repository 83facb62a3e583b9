#pragma once

#include "ui/widgets/widget_data_key.h"

namespace Nuvo {

/// A path of keys and indices into widget data, such as "items/3/name".
class WidgetDataPath {
public:
    static constexpr std::string_view separator = "/";

    WidgetDataPath() = default;
    explicit WidgetDataPath(std::vector<WidgetDataKey> steps) : pathParts(std::move(steps)) {}
    explicit WidgetDataPath(std::string_view text) : pathParts(StringAsPath(text)) {}

    /// Converts a text to a path. Each part that is an integer becomes the index of a list, and never the key of a
    /// dictionary.
    static std::vector<WidgetDataKey> StringAsPath(std::string_view text);
    static std::string PathAsString(const std::vector<WidgetDataKey>& steps);

    int Count() const { return static_cast<int>(pathParts.size()); }
    const WidgetDataKey& Item(int index) const { return pathParts.at(index); }
    auto begin() const { return pathParts.begin(); }
    auto end() const { return pathParts.end(); }

    WidgetDataPath& AppendToPath(WidgetDataKey step);
    WidgetDataPath& AppendToPath(WidgetDataPath other);
    /// Throws `ArgumentError` if a step is neither a text nor a 32-bit integer.
    WidgetDataPath& AppendToPath(const ListRef& steps);
    void RemoveLast();
    WidgetDataPath Clone() const { return *this; }

    std::string ToString() const { return PathAsString(pathParts); }
    bool operator==(const WidgetDataPath&) const = default;
    int32_t GetHashCode() const;

private:
    std::vector<WidgetDataKey> pathParts;
};

} // namespace Nuvo

template <>
struct Engine::Codec<Nuvo::WidgetDataPath> {
    static void Read(const Value& data, Nuvo::WidgetDataPath& target, ReadContext& context) {
        target = Nuvo::WidgetDataPath(FromValue<std::string>(data, context));
    }
    static Value Write(const Nuvo::WidgetDataPath& source, WriteContext&) { return source.ToString(); }
};
