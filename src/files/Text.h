// Small operations on texts as files and directories hold them: bytes, of which only the ASCII letters have a case.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// -1, 0 or 1, as if both were upper case.
int compareNoCase(std::string_view a, std::string_view b);
std::string& toUpperInPlace(std::string& text);

std::string_view trimTrailingBlanks(std::string_view text);

// "a, b, c" for a message: as many of the names as fit on a line, at least one, and "..." for the others.
std::string listNames(const std::vector<std::string>& names, std::size_t lineLength = 100);

// The local time as "2024-05-06 14:07".
std::string currentDateTimeString();
