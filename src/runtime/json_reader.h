#pragma once

#include "runtime/value.h"

namespace Engine {

/// Reads the values in a JSON text one by one, without creating a tree of `Value` objects. This is a fast way to read a
/// large table into its records. The reader accepts the same text as `Json::Parse`. Invalid JSON throws a `DataError`
/// with the line and column.
class JsonReader {
public:
    /// The text must outlive the reader.
    JsonReader(std::string_view text, std::string sourceName);

    /// Enters the next value if it is an object. Otherwise, returns false and does not read the value. `TryEnterArray`
    /// does the same for an array.
    bool TryEnterObject() { return TryEnter('{'); }
    bool TryEnterArray() { return TryEnter('['); }
    bool IsAtObject() { return SkipSpaceAndPeek() == '{'; }
    bool IsAtContainer() { return IsAtObject() || SkipSpaceAndPeek() == '['; }

    /// This function and `NextItem` go to the value of the next member or item. After the last one, they leave the
    /// object or array and return false. `key` points into the JSON text or into `buffer`, so both must exist for as
    /// long as `key` is used.
    bool NextMember(std::string_view& key, std::string& buffer);
    bool NextItem() { return NextEntry(']'); }

    /// Reads the next value, with everything that it contains.
    Value ReadValue();
    /// Reads the next value if it is a text. Otherwise, returns false and does not read the value. `TryReadInteger`
    /// does the same for an integer that is within the given limits and has at most 18 digits.
    bool TryReadText(std::string& target);
    bool TryReadInteger(int64_t least, int64_t greatest, int64_t& target);

    void ExpectEnd();

private:
    char SkipSpaceAndPeek() {
        while (position != end && (*position == ' ' || *position == '\n' || *position == '\r' || *position == '\t'))
            ++position;
        return position == end ? '\0' : *position;
    }

    bool Accept(std::string_view token);
    bool AcceptDigits();
    bool TryEnter(char opener);
    bool NextEntry(char closer);
    Value ReadNumber();
    std::string_view ReadString(std::string& buffer);
    void AppendEscape(std::string& text);
    std::optional<char16_t> PeekUnicodeEscape() const;
    [[noreturn]] void Fail(std::string_view message) const;

    const char* begin;
    const char* position;
    const char* end;
    std::string sourceName;
    int depth = 0;
    bool isBeforeFirstEntry = false;
};

} // namespace Engine
