#pragma once

#include "runtime/value.h"

namespace Engine {

/// Walks JSON text once, without building a tree, so that a large table goes straight into its
/// records. Reads what `Json::Parse` reads; throws `DataError` with the line and column.
class JsonReader {
public:
    /// The text must outlive the reader.
    JsonReader(std::string_view text, std::string sourceName);

    /// Step into the next value if it is of that kind; otherwise they leave it unread.
    bool TryEnterObject() { return TryEnter('{'); }
    bool TryEnterArray() { return TryEnter('['); }
    bool IsAtObject() { return Peek() == '{'; }
    bool IsAtContainer() { return IsAtObject() || Peek() == '['; }

    /// Go to the next member's or item's value, or leave the container and return false.
    /// `key` lies in the text, or in `spare` when it had to be unescaped.
    bool NextMember(std::string_view& key, std::string& spare);
    bool NextItem() { return Next(']'); }

    /// The next value, whole.
    Value ReadValue();
    /// False, with nothing read, when the next value is of another kind or needs more care.
    bool TryReadText(std::string& target);
    bool TryReadInteger(int64_t least, int64_t greatest, int64_t& target);

    void ExpectEnd();

private:
    char Peek() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t'))
            ++at;
        return at == end ? '\0' : *at;
    }

    bool Accept(std::string_view token);
    bool AcceptDigits();
    bool TryEnter(char opener);
    bool Next(char closer);
    Value ReadNumber();
    std::string_view ReadString(std::string& spare);
    void AppendEscape(std::string& text);
    std::optional<char16_t> PeekEscapedUnit() const;
    [[noreturn]] void Fail(std::string_view message) const;

    const char* begin;
    const char* at;
    const char* end;
    std::string sourceName;
    int depth = 0;
    bool hasJustEntered = false;
};

} // namespace Engine
