#pragma once

#include <string>
#include <string_view>

// Numbers and times as texts, and small searches in texts. Conversions follow the C library's
// formats, with "." as the decimal point.
namespace BGUI {

std::string boolToString(int v); // "true" or "false"
std::string intToString(int v);
std::string doubleToString(double v); // six decimals
std::string doubleToString(double v, int decimals);
std::string floatToString(double v);
std::string doubleToStringSci(double v);
std::string doubleToStringScientific(double v); // one decimal
std::string doubleToStringRemoveZeros(double v);

int stringToInt(const std::string& text); // the number that the text begins with, or 0
double stringToDouble(const std::string& text);
float stringToFloat(const std::string& text);

constexpr bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}
bool isStringInt(std::string_view text); // digits only; true for an empty text
void minDigits(std::string& text, int digits);

std::string removeNumPrefix(const std::string& text); // "12.water" becomes "water"
std::string stringToUpper(std::string text);
std::string stringToLower(std::string text);

// Digits in groups of three, with the separator of the current language.
std::string intToCommaString(int n);
std::string intToFrancs(int n);

std::string timeSecondsToSecondDisplay(int s); // 1:05
std::string doubleTimeSecondsToSecondDisplay(double s, bool roundUp);
std::string timeHundredthsToHundredthsDisplay(int h); // 1:05.43
std::string getTimePreciseString(double s);           // 01:05:250
std::string getTimeString(double s);                  // the same, "-" from 100 minutes on

// Replaces every occurrence in one pass; what was inserted is not searched again.
void searchAndReplace(std::string& text, std::string_view search, std::string_view replacement);

// Matches '*', '?' and sets like [a-z] or [!a]. A name that is empty, "0null" or all digits has no
// real name yet and matches every pattern.
bool wildcardMatch(std::string_view pattern, std::string_view name);
bool wildcardFit1(std::string_view pattern, std::string_view text);
bool wildcardFit2(std::string_view pattern, std::string_view text); // '*' only, first fit

// Names of save files are made from these, so the values must never change. 1 to 9 digits.
std::string stringHashDigits(std::string_view text, int digits);
int stringHashMaxSize(std::string_view text, int max);

}
