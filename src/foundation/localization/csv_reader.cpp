/*
 * Splits CSV text into rows with a single position that moves forward through the text. Each
 * helper leaves it at the first character it didn't consume, so the row loop only has to test for
 * a comma to know whether another column follows.
 */
#include "foundation/localization/csv_reader.h"

#include "runtime/format.h"

#include <algorithm>

namespace Nuvo {

CsvReader::CsvReader(std::string_view text) : text(text) {
    constexpr std::string_view byteOrderMark = "\uFEFF";
    if (text.starts_with(byteOrderMark))
        position = byteOrderMark.size();
}

std::optional<CsvRow> CsvReader::ReadRow() {
    position = std::min(text.find_first_not_of("\r\n", position), text.size());
    if (position == text.size())
        return std::nullopt;
    // A row has one more column than it has separating commas: `a,,b` gives three, the middle one
    // empty, and `a,` gives two.
    CsvRow row{ReadColumn()};
    while (TrySkip(','))
        row.push_back(ReadColumn());
    return row;
}

std::vector<CsvRow> CsvReader::ReadAll() {
    std::vector<CsvRow> rows;
    while (std::optional<CsvRow> row = ReadRow())
        rows.push_back(std::move(*row));
    return rows;
}

std::string CsvReader::ReadColumn() {
    // Quotes only count at the start of a column. Text after the closing quote is appended, so
    // `"ab"cd` becomes `abcd`.
    std::string column = TrySkip('"') ? ReadQuoted() : "";
    return column.append(ReadUntil(",\r\n"));
}

std::string CsvReader::ReadQuoted() {
    // Saved before the position moves on, so that the error names the line of the opening quote,
    // not the end of the text.
    const std::string_view textBefore = text.substr(0, position);
    std::string content;
    while (true) {
        content += ReadUntil("\"");
        if (!TrySkip('"'))
            throw DataError(Format("line {0}: a quote is never closed", std::ranges::count(textBefore, '\n') + 1));
        // Two quotes stand for one quote in the content. A single one ends the content.
        if (!TrySkip('"'))
            return content;
        content += '"';
    }
}

std::string_view CsvReader::ReadUntil(std::string_view delimiters) {
    const size_t start = position;
    // `find_first_of` returns `npos` if there is no delimiter, and `min` turns that into the end
    // of the text.
    position = std::min(text.find_first_of(delimiters, start), text.size());
    return text.substr(start, position - start);
}

bool CsvReader::TrySkip(char character) {
    if (position == text.size() || text[position] != character)
        return false;
    ++position;
    return true;
}

} // namespace Nuvo
