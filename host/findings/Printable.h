// Texts for the user's terminal, which they do not control and in which they stand on one line. Both answer UTF-8.
#pragma once

#include <string>
#include <string_view>

std::string printable(std::string_view modelText);
std::string printableUTF8(std::string text);
