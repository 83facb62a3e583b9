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
    CsvRow row{ReadColumn()};
    while (Skip(','))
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
    std::string column = Skip('"') ? ReadQuoted() : "";
    return column.append(ReadUntil(",\r\n"));
}

std::string CsvReader::ReadQuoted() {
    const std::string_view before = text.substr(0, position);
    std::string content;
    while (true) {
        content += ReadUntil("\"");
        if (!Skip('"'))
            throw DataError(Format("line {0}: a quote is never closed", std::ranges::count(before, '\n') + 1));
        if (!Skip('"'))
            return content;
        content += '"';
    }
}

std::string_view CsvReader::ReadUntil(std::string_view anyOf) {
    const size_t start = position;
    position = std::min(text.find_first_of(anyOf, start), text.size());
    return text.substr(start, position - start);
}

bool CsvReader::Skip(char character) {
    if (position == text.size() || text[position] != character)
        return false;
    ++position;
    return true;
}

} // namespace Nuvo
