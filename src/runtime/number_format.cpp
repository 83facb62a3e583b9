#include "runtime/number_format.h"

#include "runtime/text.h"
#include "runtime/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine {
namespace {

/// A number as a sequence of decimal digits. For example, the `digits` "125" with the `point` 1 are 1.25. A real number
/// is first rounded to the digits that are reliable for its type. So the `double` 2.675 is exactly 2.675 here, although
/// its binary value is slightly lower. With two decimals, it becomes 2.68, as people expect.
class Decimal {
public:
    explicit Decimal(const Value& number) {
        if (number.IsReal()) {
            const double real = number.As<double>();
            char buffer[32];
            const char* end = std::to_chars(buffer, std::end(buffer), std::abs(real), std::chars_format::scientific,
                                            MaxDigitsOfType(number) - 1)
                                  .ptr;
            const std::vector<std::string> parts = Split(std::string_view(buffer, end), "e");
            digits = ReplaceAll(parts[0], ".", "");
            point = Parse<int>(parts[1]) + 1;
            isNegative = real < 0;
        } else {
            const std::optional<int64_t> small = number.TryAs<int64_t>();
            digits = small ? std::to_string(*small) : std::to_string(number.As<uint64_t>());
            isNegative = digits.starts_with('-');
            digits.erase(0, isNegative ? 1 : 0);
            point = static_cast<int>(digits.size());
        }
        Normalize();
    }

    static int MaxDigitsOfType(const Value& number) {
        return number.IsInteger() ? 20 : number.Kind() == ValueKind::Float ? 7 : 15;
    }

    bool IsNegative() const { return isNegative; }
    int Exponent() const { return digits.empty() ? 0 : point - 1; }
    void MultiplyByPowerOfTen(int exponent) { point += digits.empty() ? 0 : exponent; }

    void RoundToDigits(int count) { RoundToDecimals(count - point); }

    void RoundToDecimals(int decimals) {
        const int keptDigits = point + decimals;
        if (keptDigits >= std::ssize(digits))
            return;
        const bool roundsUp = keptDigits >= 0 && digits[keptDigits] >= '5';
        digits.resize(std::max(keptDigits, 0));
        if (roundsUp) {
            digits.erase(digits.find_last_not_of('9') + 1);
            if (digits.empty()) {
                digits = "1";
                ++point;
            } else {
                ++digits.back();
            }
        }
        Normalize();
    }

    std::string Whole(int minDigits) const { return DigitsBetween(std::min(point - minDigits, 0), point); }

    std::string Fraction(int minDigits) const {
        return DigitsBetween(point, std::max(point + minDigits, static_cast<int>(digits.size())));
    }

private:
    std::string DigitsBetween(int from, int to) const {
        std::string text;
        for (int i = from; i < to; ++i)
            text += i >= 0 && i < std::ssize(digits) ? digits[i] : '0';
        return text;
    }

    void Normalize() {
        digits.erase(digits.find_last_not_of('0') + 1);
        if (digits.empty()) {
            point = 0;
            isNegative = false;
        }
    }

    std::string digits;
    int point = 0;
    bool isNegative = false;
};

/// The form of a written number: how many digits it has, whether they are grouped, and which text is before and after
/// them.
struct Layout {
    int minWholeDigits = 1;
    int minDecimals = 0;
    int maxDecimals = 0;
    bool isGrouped = false;
    std::string prefix = {};
    std::string suffix = {};
};

std::string WithGroupSeparators(std::string whole, const NumberFormat& culture) {
    if (culture.groupSize <= 0 || culture.leadingGroupSize <= 0)
        return whole;
    for (int at = static_cast<int>(whole.size()) - culture.groupSize; at > 0; at -= culture.leadingGroupSize)
        whole.insert(at, culture.numberGroupSeparator);
    return whole;
}

std::string Write(Decimal number, const Layout& layout, const NumberFormat& culture) {
    number.RoundToDecimals(layout.maxDecimals);
    const std::string whole = number.Whole(layout.minWholeDigits);
    const std::string fraction = number.Fraction(layout.minDecimals);
    return (number.IsNegative() ? culture.negativeSign : "") + layout.prefix +
           (layout.isGrouped ? WithGroupSeparators(whole, culture) : whole) +
           (fraction.empty() ? "" : culture.numberDecimalSeparator + fraction) + layout.suffix;
}

Layout FixedLayout(int decimals, bool isGrouped) {
    return {.minDecimals = decimals, .maxDecimals = decimals, .isGrouped = isGrouped};
}

std::string WriteGeneral(Decimal number, int precision, const NumberFormat& culture) {
    // 0.0001 is written as it is, but 0.00001 as 1E-05.
    constexpr int leastPlainExponent = -4;
    number.RoundToDigits(precision);
    const int exponent = number.Exponent();
    // The number is already rounded, so this only has to be large enough. With a precision of 3, this is 7, and the
    // longest fraction, that of 0.000123, has 6 decimals.
    const int enoughDecimals = precision - leastPlainExponent;
    Layout layout{.maxDecimals = enoughDecimals};
    const bool needsExponent = exponent >= precision || exponent < leastPlainExponent;
    if (needsExponent) {
        number.MultiplyByPowerOfTen(-exponent);
        layout.suffix = (exponent < 0 ? "E-" : "E+") + FormatNumber(std::abs(exponent), "D2");
    }
    return Write(number, layout, culture);
}

std::string WritePercent(Decimal number, int decimals, const NumberFormat& culture) {
    number.MultiplyByPowerOfTen(2);
    Layout layout = FixedLayout(decimals, /*isGrouped=*/true);
    switch (culture.percentPlace) {
    case PercentPlace::AfterSpace: layout.suffix = " " + culture.percentSymbol; break;
    case PercentPlace::AfterNumber: layout.suffix = culture.percentSymbol; break;
    case PercentPlace::BeforeNumber: layout.prefix = culture.percentSymbol; break;
    }
    return Write(number, layout, culture);
}

std::string WriteHex(const Value& number, int minDigits, bool isUpper) {
    // A negative number is written as the bits of its type, so -1 becomes "ffffffff" or "ffffffffffffffff".
    const uint64_t bits = number.Kind() == ValueKind::Int32   ? static_cast<uint32_t>(number.As<int32_t>())
                          : number.Kind() == ValueKind::Int64 ? static_cast<uint64_t>(number.As<int64_t>())
                                                              : number.As<uint64_t>();
    char buffer[16];
    std::string text(buffer, std::to_chars(buffer, std::end(buffer), bits, 16).ptr);
    text.insert(0, std::max<std::ptrdiff_t>(minDigits - std::ssize(text), 0), '0');
    return isUpper ? ToUpper(text) : text;
}

/// Writes a number in a standard format: fixed, number with groups, percent, general, round trip, decimal or
/// hexadecimal. `letter` and `precision` are the parts of the format's text, such as "N2".
std::string WriteStandard(const Value& number, char letter, std::optional<int> precision, const NumberFormat& culture) {
    const Decimal decimal(number);
    const int decimals = precision.value_or(culture.numberDecimalDigits);
    switch (std::tolower(letter)) {
    case 'f': return Write(decimal, FixedLayout(decimals, /*isGrouped=*/false), culture);
    case 'n': return Write(decimal, FixedLayout(decimals, /*isGrouped=*/true), culture);
    case 'p': return WritePercent(decimal, precision.value_or(culture.percentDecimalDigits), culture);
    case 'g':
        return WriteGeneral(decimal, precision.value_or(0) > 0 ? *precision : Decimal::MaxDigitsOfType(number),
                            culture);
    case 'r':
        if (number.Kind() == ValueKind::Float)
            return RoundTripText(number.As<float>());
        return number.IsReal() ? RoundTripText(number.As<double>()) : number.ToString();
    case 'd':
        if (number.IsInteger())
            return Write(decimal, {.minWholeDigits = std::max(precision.value_or(1), 1)}, culture);
        break;
    case 'x':
        if (number.IsInteger())
            return WriteHex(number, precision.value_or(1), letter == 'X');
        break;
    }
    throw FormatError(std::string("The format '") + letter + "' does not suit this number");
}

/// Writes a number in a custom format, such as "#,##0.00 kg". The text before and after the digits stays as it is. If
/// the format contains "%", the number is multiplied by 100.
std::string WriteCustom(Decimal number, std::string_view format, const NumberFormat& culture) {
    const size_t first = format.find_first_of("0#.");
    if (first == std::string_view::npos)
        return std::string(format);
    const size_t end = std::min(format.find_first_not_of("0#.,", first), format.size());
    const std::vector<std::string> parts = Split(format.substr(first, end - first), ".");
    const std::string decimals = parts.size() > 1 ? parts[1] : "";
    if (Contains(format, "%"))
        number.MultiplyByPowerOfTen(2);
    const size_t lastZero = decimals.rfind('0');
    const Layout layout{.minWholeDigits = static_cast<int>(std::ranges::count(parts[0], '0')),
                        .minDecimals = lastZero == std::string::npos ? 0 : static_cast<int>(lastZero) + 1,
                        .maxDecimals = static_cast<int>(decimals.size()),
                        .isGrouped = Contains(parts[0], ","),
                        .prefix = std::string(format.substr(0, first)),
                        .suffix = std::string(format.substr(end))};
    return Write(number, layout, culture);
}

} // namespace

std::string FormatNumber(const Value& number, std::string_view format, const NumberFormat& culture) {
    // Infinity and not-a-number have no digits that could be formatted.
    if (const double real = number.As<double>(); !std::isfinite(real))
        return RoundTripText(real);
    if (format.empty())
        format = "G";
    // A standard format is a letter with at most two digits, such as "N2".
    const bool isStandard = std::isalpha(static_cast<unsigned char>(format[0])) && format.size() <= 3 &&
                            format.find_first_not_of("0123456789", 1) == std::string_view::npos;
    return isStandard ? WriteStandard(number, format[0], TryParse<int>(format.substr(1)), culture)
                      : WriteCustom(Decimal(number), format, culture);
}

} // namespace Engine
