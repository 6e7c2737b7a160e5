// Small operations on texts as files and directories hold them: bytes, of which only the ASCII letters have a case.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// -1, 0 or 1, as if both were upper case.
int compareNoCase(std::string_view a, std::string_view b);
std::string& toUpperInPlace(std::string& text);

std::string_view trimTrailingBlanks(std::string_view text);

std::vector<std::string> eachOnce(const std::vector<std::string>& texts);  // "3 x a" for one that is there three times
// "a, 3 x b, c" for a message: as many of the names as fit on a line, at least one, and "..." for the others.
std::string listNames(const std::vector<std::string>& names, std::size_t lineLength = 100);
// Whether somebody may have meant the one name with the other: most of their letters are the same, or whole words.
bool isLike(std::string_view name, std::string_view other);
// The same to tell who wrote `text` what he could have written: first what is most like it, with what `describe` adds
// to each, then all others.
std::string listChoices(std::string_view text, std::vector<std::string> choices,
                        const std::function<std::string(const std::string& choice)>& describe = {},
                        std::size_t lineLength = 3000);  // enough for all but what grows with a project

// The local time as "2024-05-06 14:07".
std::string currentDateTimeString();
