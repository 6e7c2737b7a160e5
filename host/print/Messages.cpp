/*
 * Turns what the model and the commands report into lines of text on one stream. While the object
 * lives it is the handler of both sources, and it puts the former handlers back at its end. The
 * different entry points build a line each and meet in printLine(), which holds the lock, counts
 * the warnings and writes.
 */
#include "Messages.h"

#include <ostream>
#include <pugixml.hpp>
#include <utility>

#include "host/findings/PartProblems.h"
#include "host/findings/Printable.h"

namespace {

// The commands' messages are numbers with a parameter; these are their texts.
struct MessageText {
  int number;
  std::string_view text;
};
// The numbers are those that getErrorNumber() turns into full error codes; a code that is not in
// the table leaves the message with its own text.
constexpr MessageText messageTexts[] = {{1, "there is no such entry in the libraries"},
                                        {2, "nothing is named or selected to act on"},
                                        {5, "the other process could not do it"},
                                        {7, "the change was refused"},
                                        {100, "the chart has no such curve"},
                                        {101, "there is no such type of attribute"},
                                        {102, "there is no such kind of group"},
                                        {103, "the other process is not running"},
                                        {104, "the project was not deleted"},
                                        {105, "the project was not opened"},
                                        {106, "nothing was pasted"},
                                        {107, "there is no library to keep it in"},
                                        {108, "the new parent does not take them"},
                                        {109, "this contains no other geometry"},
                                        {110, "a time patch lacks some values, or they do not fit"}};

// Takes the model's scale, on which 0 is the worst. A number outside 0 to 3 gives a neutral word
// instead of reading past the array.
std::string_view severityName(int severity) {
  constexpr std::string_view names[] = {"fatal error", "error", "warning", "information"};
  return severity >= 0 && severity < 4 ? names[severity] : "message";
}

}  // namespace

// The messenger counts its severities upwards, the model downwards.
Messages::Messages(std::ostream& out)
    : out_(out), messenger_(messenger::setHandler([this](const auto& message) { print(message); })) {
  // The member initializer of model_ has fetched the former handler before this body runs. In the
  // other order the destructor would put this very object back. The messenger's handler is set
  // last among the members, when the lock and the count are ready for a message.
  ModelMessageSink::setHandler(this);
}

// Both sources would otherwise go on calling an object that is gone. Where such objects are
// nested, the inner one must end first, or an old handler comes back at the wrong time.
Messages::~Messages() {
  ModelMessageSink::setHandler(model_);
  messenger::setHandler(std::move(messenger_));
}

// A null text counts as an empty one.
void Messages::post(unsigned category, unsigned severity, unsigned number, const char* text) {
  print(category, severity, number, text ? printable(text) : "");
}

void Messages::postWide(unsigned category, unsigned severity, unsigned number, std::wstring text) {
  print(category, severity, number, printableUTF8(pugi::as_utf8(text)));
}

void Messages::printLine(int severity, std::string_view text) {
  // Covers the count and the whole line, so messages from two threads do not mix. Code that writes
  // to the same stream directly does not take this lock.
  const std::lock_guard lock(printing_);
  warnings_ += severity == ModelMessageSink::warning;
  out_ << "      " << severityName(severity) << ": " << text << '\n';
}

void Messages::printCount(std::ostream& errors) const {
  if (warnings_ == 0) return;
  out_.flush();  // both can go to one file
  errors << warnings_ << (warnings_ > 1 ? " warnings" : " warning") << '\n';
}

// Expects a line that is already printable. A known problem of a smart part is added after the
// text, as in "Block: problem". A number that says the text is whole leaves the line as it is. Any
// other is shown as category plus number: category 2000 and number 5 give "message 2005".
void Messages::print(unsigned category, unsigned severity, unsigned number, std::string line) {
  const bool isOfPart = category == ModelMessageSink::smartParts;
  if (const std::string_view text = isOfPart ? partMessageText(severity, number) : ""; !text.empty()) {
    line.append(line.empty() ? "" : ": ").append(text);
  } else if (number != ModelMessageSink::wholeText) {
    line = "message " + std::to_string(category + number) + (line.empty() ? "" : ": " + line);
  }
  printLine(static_cast<int>(severity), line);
}

void Messages::print(const messenger::Message& message) {
  std::string line = printable(message.text);
  // The table's text goes before the parameter: number 7 with the parameter "Inlet" gives "the
  // change was refused: Inlet".
  for (const auto& [number, text] : messageTexts) {
    if (message.errorCode == messenger::getErrorNumber(15000, number)) {
      line = std::string(text) + (line.empty() ? "" : ": " + line);
    }
  }
  // Here a higher number is worse, so 3 and above become errors. All below are printed as warnings
  // and are counted as such.
  printLine(message.severity >= 3 ? ModelMessageSink::error : ModelMessageSink::warning, line);
}
