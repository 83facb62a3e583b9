#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Nuvo {

using CsvRow = std::vector<std::string>;

/// Reads rows of comma-separated values (CSV). A value in double quotes may contain commas and line breaks. It may also
/// contain double quotes, if each of them is written twice. Empty lines are skipped. The text must exist for as long as
/// the reader.
class CsvReader {
public:
    explicit CsvReader(std::string_view text);

    /// Returns the next row, or nothing at the end of the text. If a quoted value never ends, throws `DataError` with
    /// the number of the line in which it begins.
    std::optional<CsvRow> ReadRow();
    std::vector<CsvRow> ReadAll();

private:
    std::string ReadColumn();
    std::string ReadQuoted();
    std::string_view ReadUntil(std::string_view delimiters);
    bool TrySkip(char character);

    std::string_view text;
    size_t position = 0;
};

} // namespace Nuvo
