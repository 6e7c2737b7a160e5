// Texts that users enter and that are stored in a place of fixed size.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// As much of a text as is stored. Users hear of what is cut, with the name of what it is.
std::string cutText(std::string_view text, std::size_t most, std::string_view what);
void tellThatTextWasCut(std::string_view what, std::size_t most, std::string_view left);
