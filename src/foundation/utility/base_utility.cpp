#include "foundation/utility/base_utility.h"

#include "foundation/utility/encoding_utilities.h"
#include "platform/runtime_platform.h"
#include "runtime/unicode.h"

namespace Nuvo {

std::optional<std::string> BaseUtility::Platform() {
    switch (CurrentPlatform()) {
    case RuntimePlatform::Android: return "Android";
    case RuntimePlatform::IOS: return "iOS";
    default: return std::nullopt;
    }
}

std::string BaseUtility::CalculateMD5Hash(std::string_view input) {
    // Replaces all characters outside of ASCII with question marks. The texts of requests have none, because they are
    // escaped before.
    std::vector<uint8_t> ascii;
    for (const char16_t unit : ToUtf16(input))
        ascii.push_back(unit < 0x80 ? static_cast<uint8_t>(unit) : '?');
    std::string digits;
    for (const uint8_t byte : EncodingUtilities::Md5(ascii))
        digits += Format("{0:X2}", byte);
    return digits;
}

std::string BaseUtility::DictToString(const Value& dict) {
    return dict.IsNull() ? nullText : Join(EntryLines(dict.AsDictionary()), "");
}

int BaseUtility::WordCount(std::string_view text) {
    int count = 0;
    bool inWord = false;
    for (size_t position = 0; position < text.size();) {
        const bool wasInWord = inWord;
        inWord = !IsWhiteSpace(ReadAndAdvance(text, position));
        if (inWord && !wasInWord)
            ++count;
    }
    return count;
}

std::vector<std::string> BaseUtility::JoinLinesUpTo(int maxLength, const std::vector<std::string>& lines) {
    std::vector<std::string> texts;
    std::string text;
    for (const std::string& entry : lines) {
        const std::string line = entry + '\n';
        // If the first line alone is too long, an empty text comes before it.
        if (Utf16Length(text) + Utf16Length(line) > maxLength)
            texts.push_back(std::exchange(text, {}));
        text += line;
    }
    if (!text.empty())
        texts.push_back(text);
    return texts;
}

} // namespace Nuvo
