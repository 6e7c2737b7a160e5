/*
 * Turns UTF-8 into a tree of elements in the model's one-byte encoding and back, and keeps book of
 * what readers ask of such a tree. `readXML` checks the bytes, has pugixml parse them and copies
 * the result by recursion; `writeXML` goes the other way. While a `Lookups` lives, questions for
 * texts, attributes and children by name are entered in it through a pointer of the thread, and
 * `findUnknown` then compares the tree with these records. They are kept by address, so the
 * elements have to stay in place from the first question to that comparison.
 */
#include "zynscript/XMLNode.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <pugixml.hpp>

#include "files/Text.h"

namespace zynscript {
namespace {

// `takeElement` calls itself for each level, so this bounds the stack that a text can use up. The
// top element counts as 1: level 2000 passes, 2001 throws.
constexpr int deepest = 2000;

// Windows-1252 differs from the first 256 characters of Unicode in these 32. Its five unused places stand for the
// control characters of the same number.
constexpr std::array<char32_t, 32> from0x80 = {0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                               0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x8D,   0x017D, 0x8F,
                                               0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                               0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};

// The place in the table is the byte less 0x80: U+20AC stands first and becomes 0x80, U+0178
// stands last and becomes 0x9F. A code such as 0x85, neither in the table nor in the ranges that
// are equal, has no byte.
std::optional<char> modelCharacter(char32_t code) {
  if (code < 0x80 || (code >= 0xA0 && code < 0x100)) return static_cast<char>(code);
  const auto place = std::find(from0x80.begin(), from0x80.end(), code);
  if (place == from0x80.end()) return std::nullopt;
  return static_cast<char>(0x80 + (place - from0x80.begin()));
}

// Takes one character off the front; nothing when the bytes there are no UTF-8.
std::optional<char32_t> takeCharacter(std::string_view& utf8) {
  // The text must not be empty. On failure it stays untouched, as the front is removed only at the
  // very end; `findForeign` counts on that.
  const auto first = static_cast<unsigned char>(utf8[0]);
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length == 0 || utf8.size() < length) return std::nullopt;
  // The mask keeps the payload bits of the first byte, 0x0F for a length of three. E2 82 AC gives
  // 2, then 0x82, then 0x20AC.
  char32_t code = length == 1 ? first : first & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    const auto next = static_cast<unsigned char>(utf8[i]);
    if (next >> 6 != 2) return std::nullopt;
    code = code << 6 | (next & 0x3F);
  }
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  // Forms longer than needed are refused: C0 80 would yield 0, below the 0x80 at which two bytes
  // start.
  if (code < smallest[length]) return std::nullopt;
  utf8.remove_prefix(length);
  return code;
}

// How many characters at the front are ASCII, which is the same in all encodings. Nearly every text is nothing else.
std::size_t countPlain(std::string_view text) {
  std::size_t count = 0;
  // Takes eight bytes at a time while none has its top bit set. The loop after it finds the exact
  // place within the next eight, or counts the rest at the end.
  for (std::uint64_t eight; count + sizeof eight <= text.size(); count += sizeof eight) {
    std::memcpy(&eight, text.data() + count, sizeof eight);
    if ((eight & 0x8080808080808080) != 0) break;
  }
  while (count < text.size() && static_cast<unsigned char>(text[count]) < 0x80) ++count;
  return count;
}

// The bytes from the first one on that is no UTF-8; none in a text that is.
std::string_view findForeign(std::string_view text) {
  for (text.remove_prefix(countPlain(text)); !text.empty(); text.remove_prefix(countPlain(text))) {
    if (!takeCharacter(text)) break;
  }
  return text;
}

bool isWholeUTF8(std::string_view text) { return findForeign(text).empty(); }

// Lines of places in a text that are asked for in ascending order.
class LineCounter {
 public:
  explicit LineCounter(std::string_view text) : text_(text) {}
  unsigned lineAt(std::ptrdiff_t offset) {
    // Offsets below zero count as the start, those past the end as the end. A place before the
    // last one asked for gets the line reached so far, as the count never goes back.
    const auto end = std::min(static_cast<std::size_t>(std::max<std::ptrdiff_t>(offset, 0)), text_.size());
    for (; at_ < end; ++at_) line_ += text_[at_] == '\n';
    return line_;
  }

 private:
  std::string_view text_;
  std::size_t at_ = 0;
  unsigned line_ = 1;
};

std::string modelText(const char* utf8, unsigned line) {
  if (auto text = fromUTF8(utf8)) return std::move(*text);
  throw XMLError(line, "a character that texts of the model cannot hold: \"" + std::string(utf8) + '"');
}

XMLNode takeElement(pugi::xml_node source, LineCounter& lines, int depth, bool isScript) {
  // Asked before the children are read, so that the places come in document order, as
  // `LineCounter` needs.
  const unsigned line = lines.lineAt(source.offset_debug());
  if (depth > deepest) throw XMLError(line, "elements nested too deeply");
  XMLNode element(modelText(source.name(), line));
  element.line = line;
  for (const pugi::xml_attribute attribute : source.attributes()) {
    const std::string name = modelText(attribute.name(), line);
    isScript ? element.addPath(name, attribute.value())
             : element.addAttribute(name, modelText(attribute.value(), line));
  }
  // The default flags of pugixml leave out comments and processing instructions, so what is no
  // element here is text or CDATA. All pieces are joined: "x" before a child and "y" after it give
  // "xy".
  for (const pugi::xml_node child : source.children()) {
    if (child.type() == pugi::node_element)
      element.addChild(takeElement(child, lines, depth + 1, isScript));
    else
      element.addText(modelText(child.value(), lines.lineAt(child.offset_debug())));
  }
  return element;
}

void putElement(pugi::xml_node parent, const XMLNode& element) {
  pugi::xml_node target = parent.append_child(toUTF8(element.getName()).c_str());
  // A text flagged `isUTF8` is written as it stands; converting it a second time would garble it.
  for (const auto& [name, text, isUTF8] : element.getAttributes()) {
    target.append_attribute(toUTF8(name).c_str()).set_value((isUTF8 ? text : toUTF8(text)).c_str());
  }
  // Text goes before the children, wherever it stood between them when it was read.
  if (const std::string& text = element.getText(); !text.empty())
    target.append_child(pugi::node_pcdata).set_value(toUTF8(text).c_str());
  for (const XMLNode& child : element.getChildren()) putElement(target, child);
}

// The innermost recorder of this thread; while it is null, the getters record nothing.
thread_local Lookups* lookups = nullptr;

bool has(const std::vector<std::string>& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

void addOnce(std::vector<std::string>& names, std::string_view name) {
  if (!has(names, name)) names.emplace_back(name);
}

std::string inQuotes(std::string_view text) {
  constexpr std::size_t longest = 40;
  return '"' + std::string(text.substr(0, longest)) + (text.size() > longest ? "...\"" : "\"");
}

}  // namespace

const std::string& XMLNode::getText() const {
  if (lookups) lookups->asked_[this].text = true;
  return text_;
}

const XMLNode* XMLNode::getChild(std::string_view name) const {
  const auto child = std::ranges::find(children_, name, &XMLNode::name_);
  const XMLNode* const found = child == children_.end() ? nullptr : &*child;
  if (lookups) {
    addOnce(lookups->asked_[this].children, name);
    // Makes an empty record, which marks the child as found: `addUnknown` reports the children
    // that have none.
    if (found) lookups->asked_[found];
    if (!found && !lookups->isOptional_) lookups->missing_.push_back("no element \"" + std::string(name) + '"');
  }
  return found;
}

std::vector<const XMLNode*> XMLNode::getChildren(std::initializer_list<std::string_view> names) const {
  std::vector<const XMLNode*> found;
  for (const XMLNode& child : children_) {
    if (std::ranges::find(names, child.name_) != names.end()) found.push_back(&child);
  }
  if (lookups) {
    for (const std::string_view name : names) addOnce(lookups->asked_[this].children, name);
    for (const XMLNode* child : found) lookups->asked_[child];
    // One note does for several names, and it gives the first. An empty list of names is no failed
    // search.
    const bool isMissed = found.empty() && names.size() > 0 && !lookups->isOptional_;
    if (isMissed) lookups->missing_.push_back("no element \"" + std::string(*names.begin()) + '"');
  }
  return found;
}

// The mark covers everything below the element too, as `addUnknown` turns back at it.
void XMLNode::takeWhole() const {
  if (lookups) lookups->asked_[this].whole = true;
}

bool XMLNode::getPath(std::string_view name, std::string& utf8) const {
  const Attribute* const attribute = findAttribute(name);
  if (attribute) utf8 = attribute->isUTF8 ? attribute->text : toUTF8(attribute->text);
  return attribute != nullptr;
}

void XMLNode::addPath(std::string_view name, std::string_view utf8) {
  // Three cases: what the model can hold is stored in its encoding; other valid UTF-8 is stored as
  // it stands and flagged; bytes that are no UTF-8 are stored unflagged, and so count as text of
  // the model.
  const std::optional<std::string> text = fromUTF8(utf8);
  attributes_.push_back({std::string(name), text.value_or(std::string(utf8)), !text && isWholeUTF8(utf8)});
}

const XMLNode::Attribute* XMLNode::findAttribute(std::string_view name) const {
  if (lookups) addOnce(lookups->asked_[this].attributes, name);
  for (const Attribute& attribute : attributes_) {
    if (attribute.name == name) return &attribute;
  }
  if (lookups && !lookups->isOptional_) lookups->missing_.push_back("no attribute \"" + std::string(name) + '"');
  return nullptr;
}

void XMLNode::expectOneOf(std::string_view name, const std::vector<std::string>& choices) const {
  // Without this, a choice that is left out would be noted as missing.
  const OptionalLookups optional;
  const Attribute* const attribute = findAttribute(name);
  if (!attribute || attribute->text.empty() || has(choices, attribute->text)) return;
  noteUnreadable(*attribute, listChoices(attribute->text, choices));
}

void XMLNode::noteUnreadable(const Attribute& attribute, const std::string& possible) const {
  if (!lookups) return;
  const std::string only = possible.empty() && attribute.isUTF8 ? "characters of Windows-1252" : possible;
  lookups->unreadable_.push_back("attribute \"" + attribute.name + "\" cannot be " +
                                 inQuotes(attribute.isUTF8 ? shownPath(attribute.text) : attribute.text) +
                                 (only.empty() ? "" : ", only " + only));
}

// Takes the place of the recorder before it, which gets no entries until this one ends. Recorders
// must therefore end in the reverse order of their start, and on the same thread.
Lookups::Lookups() : before_(std::exchange(lookups, this)) {}

Lookups::~Lookups() { lookups = before_; }

std::vector<std::string> Lookups::findUnknown(const XMLNode& element) const {
  std::vector<std::string> unknown = unreadable_;
  addUnknown(element, unknown);
  return unknown;
}

void Lookups::addUnknown(const XMLNode& element, std::vector<std::string>& unknown) const {
  // An element without a record was asked for nothing, so whatever it holds is reported.
  static const Asked nothing;
  const auto record = asked_.find(&element);
  const Asked& asked = record == asked_.end() ? nothing : record->second;
  if (asked.whole) return;

  std::vector<std::string> useless, known;
  // A name that was asked for and still turns up here is a repetition, hence "a second". Equal
  // words in a row are kept once: three surplus children of one name give one entry.
  const auto add = [&](bool isKnown, std::string_view kind, std::string_view text) {
    std::string word = (isKnown ? "a second " : "the ") + std::string(kind) + ' ' + inQuotes(text);
    if (useless.empty() || useless.back() != word) useless.push_back(std::move(word));
  };
  std::vector<std::string_view> given;
  for (const auto& [name, text, isUTF8] : element.attributes_) {
    const bool isKnown = has(asked.attributes, name);
    // `findAttribute` answers the first attribute of a name, so only that one counts as used.
    if (isKnown && std::ranges::find(given, name) == given.end())
      given.push_back(name);
    else
      add(isKnown, "attribute", name);
  }
  for (const XMLNode& child : element.children_) {
    if (!asked_.contains(&child)) add(has(asked.children, child.name_), "element", child.name_);
  }
  const std::size_t text = element.text_.find_first_not_of(" \t\r\n");
  if (!asked.text && text != std::string::npos) add(false, "text", std::string_view(element.text_).substr(text));

  if (!useless.empty()) {
    for (const std::string& name : asked.attributes) known.push_back(inQuotes(name));
    for (const std::string& name : asked.children) known.push_back('<' + name + '>');
    std::string note = inQuotes(element.name_) + " has no use for " + listNames(useless);
    if (!known.empty()) note += ", only for " + listNames(known, std::string::npos);
    // Neighbouring elements that are alike give the same note, which is kept once. Only the last
    // note is compared.
    if (unknown.empty() || unknown.back() != note) unknown.push_back(std::move(note));
  }
  for (const XMLNode& child : element.children_) {
    if (asked_.contains(&child)) addUnknown(child, unknown);
  }
}

OptionalLookups::OptionalLookups() : lookups_(lookups) {
  // The former state is kept, so that the end of an inner `OptionalLookups` does not cancel an
  // outer one.
  if (lookups_) before_ = std::exchange(lookups_->isOptional_, true);
}

OptionalLookups::~OptionalLookups() {
  if (lookups_) lookups_->isOptional_ = before_;
}

XMLNode readXML(std::string_view utf8, bool isScript) {
  LineCounter lines(utf8);
  // Other encodings have bytes that are none, or zeros between letters.
  const std::size_t end = std::min(utf8.find('\0'), utf8.size() - findForeign(utf8).size());
  // A zero byte is valid UTF-8 but refused as well: "A" in UTF-16 can be 41 00, which is caught at
  // offset 1. With neither fault, `find` gives `npos` and `end` is the size.
  if (end < utf8.size()) throw XMLError(lines.lineAt(static_cast<std::ptrdiff_t>(end)), "this is not UTF-8");
  // `parse_ws_pcdata_single` keeps blank text only where it is the sole content of an element, so
  // a value of one space survives while indentation between elements does not.
  pugi::xml_document document;
  // Without the flag for it, a document type is passed over, so nothing it declares takes effect.
  const auto result = document.load_buffer(utf8.data(), utf8.size(), pugi::parse_default | pugi::parse_ws_pcdata_single,
                                           pugi::encoding_utf8);
  if (!result) throw XMLError(lines.lineAt(result.offset), result.description());
  const pugi::xml_node top = document.document_element();
  for (pugi::xml_node next = top.next_sibling(); next; next = next.next_sibling()) {
    if (next.type() == pugi::node_element) {
      throw XMLError(lines.lineAt(next.offset_debug()), "a second top element \"" + std::string(next.name()) + '"');
    }
  }
  return takeElement(top, lines, 1, isScript);
}

std::string writeXML(const XMLNode& element) {
  struct : pugi::xml_writer {
    void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
    std::string text;
  } writer;
  pugi::xml_document document;
  putElement(document, element);
  document.save(writer, "  ", pugi::format_indent | pugi::format_no_declaration, pugi::encoding_utf8);
  return std::move(writer.text);
}

std::string toUTF8(std::string_view modelText) {
  const std::size_t plain = countPlain(modelText);
  std::string utf8(modelText.substr(0, plain));
  for (const char character : modelText.substr(plain)) {
    const auto byte = static_cast<unsigned char>(character);
    // Outside 0x80 to 0x9F, a byte is the number of its character. 0xE9 becomes C3 A9; 0x80
    // becomes 0x20AC and so E2 82 AC. Three bytes are the most, since no code in the table reaches
    // 0x10000.
    const char32_t code = byte >= 0x80 && byte < 0xA0 ? from0x80[byte - 0x80] : byte;
    if (code < 0x80) {
      utf8 += character;
    } else if (code < 0x800) {
      utf8 += {static_cast<char>(0xC0 | code >> 6), static_cast<char>(0x80 | (code & 0x3F))};
    } else {
      utf8 += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
               static_cast<char>(0x80 | (code & 0x3F))};
    }
  }
  return utf8;
}

std::string shownPath(std::string_view utf8) {
  // Has to come first: only in whole UTF-8 does `takeCharacter` have a value for each dereference
  // below.
  if (!isWholeUTF8(utf8)) return std::string(utf8);
  std::string text;
  while (!utf8.empty()) text += modelCharacter(*takeCharacter(utf8)).value_or('?');
  return text;
}

std::optional<std::string> fromUTF8(std::string_view utf8) {
  const std::size_t plain = countPlain(utf8);
  std::string text(utf8.substr(0, plain));
  utf8.remove_prefix(plain);
  // A single character that fails discards the whole text, so callers never get a part of it.
  while (!utf8.empty()) {
    const auto code = takeCharacter(utf8);
    const auto character = code ? modelCharacter(*code) : std::nullopt;
    if (!character) return std::nullopt;
    text += *character;
  }
  return text;
}

}  // namespace zynscript
