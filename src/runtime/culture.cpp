#include "runtime/culture.h"

#include "runtime/date_time.h"
#include "runtime/dictionary.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "runtime/value.h"

#include <unicode/coll.h>
#include <unicode/decimfmt.h>
#include <unicode/dtptngen.h>
#include <unicode/gregocal.h>
#include <unicode/smpdtfmt.h>

#include <algorithm>

namespace Engine {
namespace {

icu::UnicodeString ToIcu(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
}

std::string FromIcu(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

icu::Locale LocaleOf(const std::string& name) {
    return icu::Locale(name.empty() ? "en_US" : name.c_str());
}

void Check(UErrorCode status) {
    if (U_FAILURE(status))
        throw Error(std::string("Culture data is unavailable: ") + u_errorName(status));
}

bool IsKnownLanguage(const icu::Locale& locale) {
    return !locale.isBogus() && *locale.getISO3Language() != '\0';
}

int PercentPatternOf(const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createPercentInstance(locale, status));
    Check(status);
    icu::UnicodeString sample;
    format->format(0.5, sample);
    if (!IsDigit(sample[0]))
        return 2;
    return IsWhiteSpace(sample[2]) ? 0 : 1;
}

NumberFormat NumberFormatOf(icu::Locale locale) {
    using Symbols = icu::DecimalFormatSymbols;
    UErrorCode status = U_ZERO_ERROR;
    locale.setKeywordValue("numbers", "latn", status);
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createInstance(locale, status));
    Check(status);
    const auto& decimal = dynamic_cast<const icu::DecimalFormat&>(*format);
    const Symbols& symbols = *decimal.getDecimalFormatSymbols();

    NumberFormat result;
    result.numberGroupSeparator = FromIcu(symbols.getSymbol(Symbols::kGroupingSeparatorSymbol));
    result.numberDecimalSeparator = FromIcu(symbols.getSymbol(Symbols::kDecimalSeparatorSymbol));
    result.groupSize = decimal.getGroupingSize();
    result.leadingGroupSize = decimal.getSecondaryGroupingSize() > 0 ? decimal.getSecondaryGroupingSize() //
                                                                     : result.groupSize;
    result.percentPositivePattern = result.percentNegativePattern = PercentPatternOf(locale);
    return result;
}

/// The key under which an ICU object is cached. Such objects take far longer to create than to use.
std::string KeyOf(const icu::Locale& locale, std::string_view pattern) {
    return std::string(locale.getName()) + "/" + std::string(pattern);
}

std::shared_ptr<icu::DateFormat> MakeFormat(const icu::UnicodeString& pattern, const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    icu::GregorianCalendar calendar(*icu::TimeZone::getGMT(), locale, status);
    calendar.setGregorianChange(U_DATE_MIN, status);
    auto format = std::make_shared<icu::SimpleDateFormat>(pattern, locale, status);
    Check(status);
    format->setCalendar(calendar);
    return format;
}

std::string WriteIcuPattern(const DateTime& date, const icu::UnicodeString& pattern, const icu::Locale& locale) {
    thread_local Dictionary<std::string, std::shared_ptr<icu::DateFormat>> formats;
    std::shared_ptr<icu::DateFormat>& format = formats[KeyOf(locale, FromIcu(pattern))];
    if (!format)
        format = MakeFormat(pattern, locale);
    icu::UnicodeString text;
    format->format((date - DateTime::UnixEpoch()).TotalMilliseconds(), text);
    // Replaces the narrow no-break space that ICU writes before AM and PM with a normal space.
    return ReplaceAll(FromIcu(text), "\u202F", " ");
}

icu::UnicodeString BestPattern(const char* skeleton, const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
        icu::DateTimePatternGenerator::createInstance(locale, status));
    Check(status);
    return patterns->getBestPattern(skeleton, status);
}

std::string WriteSkeleton(const DateTime& date, const char* skeleton, const icu::Locale& locale) {
    thread_local Dictionary<std::string, icu::UnicodeString> patterns;
    icu::UnicodeString& pattern = patterns[KeyOf(locale, skeleton)];
    if (pattern.isEmpty())
        pattern = BestPattern(skeleton, locale);
    return WriteIcuPattern(date, pattern, locale);
}

/// Returns one part of the date as a text. In a custom date format, this part is a letter that is repeated `length`
/// times: "MMM" stands for the short name of the month.
std::string WriteDatePart(const DateTime& date, char letter, int length, const std::string& cultureName) {
    const auto padded = [&](int64_t number) { return FormatNumber(number, std::string(length, '0')); };
    const auto named = [&](const char* pattern) { return WriteIcuPattern(date, pattern, LocaleOf(cultureName)); };
    switch (letter) {
    case 'y': return padded(length <= 2 ? date.Year() % 100 : date.Year());
    case 'M': return length <= 2 ? padded(date.Month()) : named(length == 3 ? "MMM" : "MMMM");
    case 'd': return length <= 2 ? padded(date.Day()) : named(length == 3 ? "EEE" : "EEEE");
    case 'H': return padded(date.Hour());
    case 'h': return padded((date.Hour() + 11) % 12 + 1);
    case 'm': return padded(date.Minute());
    case 's': return padded(date.Second());
    case 'f': return FormatNumber(date.Ticks() % TimeSpan::ticksPerSecond, "D7").substr(0, length);
    case 't': return named("a");
    default: return std::string(length, letter);
    }
}

std::string WriteCustomDate(const DateTime& date, std::string_view format, const std::string& cultureName) {
    std::string text;
    while (!format.empty()) {
        size_t length = std::min(format.find_first_not_of(format[0]), format.size());
        if (format[0] == '\'') {
            length = format.find('\'', 1) + 1;
            if (length == 0)
                throw FormatError("A quote in a date format is not closed");
            text += format.substr(1, length - 2);
        } else {
            text += WriteDatePart(date, format[0], static_cast<int>(length), cultureName);
        }
        format.remove_prefix(length);
    }
    return text;
}

} // namespace

const Culture& Culture::Invariant() {
    static const Culture invariant;
    return invariant;
}

Culture Culture::ForLanguage(std::string_view code) {
    icu::Locale locale(ReplaceAll(code, "-", "_").c_str());
    if (!IsKnownLanguage(locale))
        throw ArgumentError("'" + std::string(code) + "' is not a known culture");
    UErrorCode status = U_ZERO_ERROR;
    locale.addLikelySubtags(status);
    Culture culture;
    culture.name = Join(Split(std::string(locale.getLanguage()) + "-" + locale.getCountry(), "-", //
                              SplitOptions::RemoveEmpty),
                        "-");
    culture.numberFormat = NumberFormatOf(locale);
    return culture;
}

std::string Culture::ToUpper(std::string_view text) const {
    return FromIcu(ToIcu(text).toUpper(LocaleOf(name)));
}

std::string Culture::ToLower(std::string_view text) const {
    return FromIcu(ToIcu(text).toLower(LocaleOf(name)));
}

std::string Culture::ToTitleCase(std::string_view text) const {
    std::string result;
    for (size_t start = 0; start < text.size();) {
        size_t rest = start;
        const bool beginsWord = IsLetter(NextCodePoint(text, rest));
        size_t end = rest;
        for (size_t next = rest; beginsWord && next < text.size(); end = next) {
            const char32_t c = NextCodePoint(text, next);
            if (!IsLetter(c) && !IsDigit(c) && c != U'\'')
                break;
        }
        const std::string_view word = text.substr(start, end - start);
        if (word == ToUpper(word))
            result += word;
        else
            result += ToUpper(text.substr(start, rest - start)) + ToLower(text.substr(rest, end - rest));
        start = end;
    }
    return result;
}

int Culture::Compare(std::string_view a, std::string_view b, bool ignoreCase) const {
    thread_local Dictionary<std::string, std::shared_ptr<icu::Collator>> collators;
    UErrorCode status = U_ZERO_ERROR;
    std::shared_ptr<icu::Collator>& collator = collators[name];
    if (!collator)
        collator.reset(icu::Collator::createInstance(LocaleOf(name), status));
    Check(status);
    collator->setStrength(ignoreCase ? icu::Collator::SECONDARY : icu::Collator::TERTIARY);
    return collator->compare(ToIcu(a), ToIcu(b), status);
}

std::string Culture::FormatDate(const DateTime& date, std::string_view format) const {
    if (format.size() > 1)
        return WriteCustomDate(date, format, name);
    const auto local = [&](const char* skeleton, std::string_view invariant) {
        return name.empty() ? FormatDate(date, invariant) : WriteSkeleton(date, skeleton, LocaleOf(name));
    };
    const auto both = [&](const char* day, const char* time) {
        return FormatDate(date, day) + " " + FormatDate(date, time);
    };
    switch (format.empty() ? 'G' : format[0]) {
    case 'd': return local("yMd", "MM/dd/yyyy");
    case 'D': return local("yMMMMEEEEd", "dddd, dd MMMM yyyy");
    case 't': return local("jm", "HH:mm");
    case 'T': return local("jms", "HH:mm:ss");
    case 'M': return local("MMMMd", "MMMM dd");
    case 'f': return both("D", "t");
    case 'F': return both("D", "T");
    case 'g': return both("d", "t");
    case 'G': return both("d", "T");
    case 's': return FormatDate(date, "yyyy-MM-ddTHH:mm:ss");
    case 'o': return FormatDate(date.ToUniversalTime(), "yyyy-MM-ddTHH:mm:ss.fffffffZ");
    default: throw FormatError("'" + std::string(format) + "' is not a date format");
    }
}

} // namespace Engine
