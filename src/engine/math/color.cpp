/*
 * Converts colours between data values, text, floats and bytes. A value from a data file enters
 * through `ReadColor`, which passes a single word to `Color::TryParse` and leaves other forms to
 * the short form. Names are translated into hex digits, so `ParseHex` handles both kinds of word.
 */
#include "engine/math/color.h"

#include "engine/math/short_form.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

#include <charconv>

namespace Engine {
namespace {

std::optional<Color> ParseHex(std::string_view digits) {
    if (digits.size() != 3 && digits.size() != 4 && digits.size() != 6 && digits.size() != 8)
        return std::nullopt;
    // Up to four digits mean one per channel: "f80" is read as 15, 8 and 0, which the factor 0x11
    // turns into 255, 136 and 0.
    const size_t digitsPerChannel = digits.size() <= 4 ? 1 : 2;
    // The alpha stays at 255 if the text has only three or six digits.
    std::array<uint8_t, 4> channels{0, 0, 0, 255};
    for (size_t i = 0; i < digits.size() / digitsPerChannel; ++i) {
        const char* start = digits.data() + i * digitsPerChannel;
        // `from_chars` stops at the first character that isn't a hex digit, so a text such as "1g"
        // shows up as an end that comes too early.
        if (std::from_chars(start, start + digitsPerChannel, channels[i], 16).ptr != start + digitsPerChannel)
            return std::nullopt;
        // In the short form, each digit stands for two equal ones.
        channels[i] *= digitsPerChannel == 1 ? 0x11 : 1;
    }
    return Color32{channels[0], channels[1], channels[2], channels[3]}.ToColor();
}

void ReadColor(const Value& data, Color& target, ReadContext& context) {
    // `ReadShortForm` reads the numbers of the channels, from a text such as "1 0.5 0", a list or a dictionary.
    const bool isNameOrHex = data.IsText() && !Contains(data.AsText(), " ");
    if (!isNameOrHex)
        return ReadShortForm(data, target, context);
    const std::optional<Color> parsed = Color::TryParse(data.AsText());
    if (!parsed)
        context.Fail("'" + data.AsText() + "' is not a colour");
    target = *parsed;
}

} // namespace

std::optional<Color> Color::TryParse(std::string_view text) {
    // The keys must be in lower case, because the text is converted before the lookup. The values
    // have no "#", as `ParseHex` expects digits alone.
    static const Dictionary<std::string, std::string_view> named{
        {"white", "fff"},  {"black", "000"},     {"red", "f00"},       {"green", "008000"}, {"blue", "00f"},
        {"yellow", "ff0"}, {"orange", "ffa500"}, {"purple", "800080"}, {"cyan", "0ff"},     {"magenta", "f0f"},
        {"lime", "0f0"},   {"gray", "808080"},   {"grey", "808080"},   {"clear", "0000"},
    };
    // An unknown name gives an empty text, from which `ParseHex` makes no colour.
    return ParseHex(text.starts_with('#') ? text.substr(1) : named.Get(ToLower(text)));
}

Color Color::Lerp(Color from, Color to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}

std::string Color::ToString() const {
    const Color32 bytes = Color32::From(*this);
    return Format("#{0:X2}{1:X2}{2:X2}{3:X2}", bytes.r, bytes.g, bytes.b, bytes.a);
}

void Color::Describe(Fields<Color>& fields) {
    fields.Add("r", &Color::r).Add("g", &Color::g).Add("b", &Color::b).Add("a", &Color::a).ReadWith(ReadColor);
}

Color32 Color32::From(Color color) {
    // A channel of 0.5 gives 127.5, which is rounded to 128. A channel of 1.2 gives 306, which
    // becomes 255 instead of wrapping around.
    const auto toByte = [](float channel) { return SaturatingCast<uint8_t>(RoundHalfToEven(channel * 255)); };
    return {toByte(color.r), toByte(color.g), toByte(color.b), toByte(color.a)};
}

} // namespace Engine
