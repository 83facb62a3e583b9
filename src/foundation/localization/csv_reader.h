#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Nuvo {

using CsvRow = std::vector<std::string>;

/// Reads comma-separated rows from a text that outlives it. A column in double quotes may hold
/// commas, line breaks and doubled quotes. Empty lines are skipped.
class CsvReader {
public:
    explicit CsvReader(std::string_view text);

    /// Nothing at the end. Throws `DataError`, with the line, for a quote that is never closed.
    std::optional<CsvRow> ReadRow();
    std::vector<CsvRow> ReadAll();

private:
    std::string ReadColumn();
    std::string ReadQuoted();
    std::string_view ReadUntil(std::string_view anyOf);
    bool Skip(char character);

    std::string_view text;
    size_t position = 0;
};

} // namespace Nuvo
