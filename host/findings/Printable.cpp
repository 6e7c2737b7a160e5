#include "Printable.h"

#include <algorithm>
#include <cmath>

#include "files/NumberText.h"
#include "zynscript/XMLNode.h"

std::string printable(std::string_view modelText) { return printableUTF8(zynscript::toUTF8(modelText)); }

std::string printableUTF8(std::string text) {
  for (std::size_t i = 0; i + 1 < text.size(); ++i) {  // further characters that a terminal obeys
    if (text[i] == '\xC2' && static_cast<unsigned char>(text[i + 1]) < 0xA0) text.replace(i, 2, " ");
  }
  std::ranges::replace_if(
      text, [](unsigned char character) { return character < ' ' || character == 0x7F; }, ' ');
  return text;
}

std::string shownNumber(double value) {
  const double size = std::abs(value);
  if (size < 999'999.5 || size > 1e15) return toString(value);
  const double lastDigit = std::pow(10, std::floor(std::log10(size)) - 6);  // of the seven in single precision
  return toStringFullPrecision(std::round(value / lastDigit) * lastDigit);
}
