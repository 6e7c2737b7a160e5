/*
 * Keeps the first `most` characters of a text and, only if that loses some, posts a general
 * warning that quotes what is left.
 */
#include "base/CutText.h"

#include "base/ModelMessageSink.h"

// With `most` 4, "Antenna" becomes "Ante" and is reported; "Coil" passes silently.
std::string cutText(std::string_view text, std::size_t most, std::string_view what) {
  std::string left(text.substr(0, most));
  if (text.size() > most) tellThatTextWasCut(what, most, left);
  return left;
}

void tellThatTextWasCut(std::string_view what, std::size_t most, std::string_view left) {
  std::string text(what);
  text.append(" has at most ").append(std::to_string(most)).append(" characters, so it is now \"");
  text.append(left).append("\"");
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText,
                         text.c_str());
}
