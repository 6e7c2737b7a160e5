/*
 * Makes text fit for one line of a terminal: model text becomes UTF-8 first, then control
 * characters turn into spaces.
 */
#include "Printable.h"

#include <algorithm>

#include "zynscript/XMLNode.h"

std::string printable(std::string_view modelText) { return printableUTF8(zynscript::toUTF8(modelText)); }

std::string printableUTF8(std::string text) {
  // U+0080 to U+009F are the bytes C2 80 to C2 9F in UTF-8, so C2 9B becomes one space while C2 A9
  // stays. Adding 1 to i, rather than taking it from the size, keeps empty text out of the loop.
  for (std::size_t i = 0; i + 1 < text.size(); ++i) {  // further characters that a terminal obeys
    if (text[i] == '\xC2' && static_cast<unsigned char>(text[i + 1]) < 0xA0) text.replace(i, 2, " ");
  }
  std::ranges::replace_if(
      text, [](unsigned char character) { return character < ' ' || character == 0x7F; }, ' ');
  return text;
}
