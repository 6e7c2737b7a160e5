// Small operations on texts as files and directories hold them: bytes, of which only the ASCII letters have a case.
#pragma once

#include <string>
#include <string_view>

// -1, 0 or 1, as if both were upper case.
int compareNoCase(std::string_view a, std::string_view b);
std::string& toUpperInPlace(std::string& text);

std::string_view trimTrailingBlanks(std::string_view text);

// The local time as "2024-05-06 14:07".
std::string currentDateTimeString();
