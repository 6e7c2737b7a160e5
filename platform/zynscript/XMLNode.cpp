#include "zynscript/XMLNode.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <pugixml.hpp>

namespace zynscript {
namespace {

constexpr int deepest = 200;

// Windows-1252 differs from the first 256 characters of Unicode in these 32. Its five unused places stand for the
// control characters of the same number.
constexpr std::array<char32_t, 32> from0x80 = {0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                               0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x8D,   0x017D, 0x8F,
                                               0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                               0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};

std::optional<char> modelCharacter(char32_t code) {
  if (code < 0x80 || (code >= 0xA0 && code < 0x100)) return static_cast<char>(code);
  const auto place = std::find(from0x80.begin(), from0x80.end(), code);
  if (place == from0x80.end()) return std::nullopt;
  return static_cast<char>(0x80 + (place - from0x80.begin()));
}

// Takes one character off the front; nothing when the bytes there are no UTF-8.
std::optional<char32_t> takeCharacter(std::string_view& utf8) {
  const auto first = static_cast<unsigned char>(utf8[0]);
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length == 0 || utf8.size() < length) return std::nullopt;
  char32_t code = length == 1 ? first : first & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    const auto next = static_cast<unsigned char>(utf8[i]);
    if (next >> 6 != 2) return std::nullopt;
    code = code << 6 | (next & 0x3F);
  }
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  if (code < smallest[length]) return std::nullopt;
  utf8.remove_prefix(length);
  return code;
}

// Lines of places in a text that are asked for in ascending order.
class LineCounter {
 public:
  explicit LineCounter(std::string_view text) : text_(text) {}
  unsigned lineAt(std::ptrdiff_t offset) {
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
  if (auto text = fromUTF8(utf8)) return *text;
  throw XMLError(line, "a character that texts of the model cannot hold: \"" + std::string(utf8) + '"');
}

XMLNode takeElement(pugi::xml_node source, LineCounter& lines, int depth) {
  const unsigned line = lines.lineAt(source.offset_debug());
  if (depth > deepest) throw XMLError(line, "elements nested too deeply");
  XMLNode element(modelText(source.name(), line));
  element.line = line;
  for (const pugi::xml_attribute attribute : source.attributes()) {
    element.addAttribute(modelText(attribute.name(), line), modelText(attribute.value(), line));
  }
  for (const pugi::xml_node child : source.children()) {
    if (child.type() == pugi::node_element)
      element.addChild(takeElement(child, lines, depth + 1));
    else
      element.text += modelText(child.value(), lines.lineAt(child.offset_debug()));
  }
  return element;
}

void putElement(pugi::xml_node parent, const XMLNode& element) {
  pugi::xml_node target = parent.append_child(toUTF8(element.getName()).c_str());
  for (const auto& [name, text] : element.getAttributes()) {
    target.append_attribute(toUTF8(name).c_str()).set_value(toUTF8(text).c_str());
  }
  if (!element.text.empty()) target.append_child(pugi::node_pcdata).set_value(toUTF8(element.text).c_str());
  for (const XMLNode& child : element.getChildren()) putElement(target, child);
}

thread_local MissedLookups* missedLookups = nullptr;

}  // namespace

const XMLNode* XMLNode::getChild(std::string_view name) const {
  for (const XMLNode& child : children_) {
    if (child.name_ == name) return &child;
  }
  if (missedLookups) missedLookups->all.push_back("no element \"" + std::string(name) + '"');
  return nullptr;
}

const std::string* XMLNode::findAttribute(std::string_view name) const {
  for (const Attribute& attribute : attributes_) {
    if (attribute.name == name) return &attribute.text;
  }
  if (missedLookups) missedLookups->all.push_back("no attribute \"" + std::string(name) + '"');
  return nullptr;
}

void XMLNode::noteUnreadable(std::string_view name, std::string_view text) const {
  if (!missedLookups) return;
  missedLookups->all.push_back("attribute \"" + std::string(name) + "\" cannot be \"" + std::string(text) + '"');
}

MissedLookups::MissedLookups() : before_(std::exchange(missedLookups, this)) {}

MissedLookups::~MissedLookups() { missedLookups = before_; }

XMLNode readXML(std::string_view utf8) {
  pugi::xml_document document;
  // Without the flag for it, a document type is passed over, so nothing it declares takes effect.
  const auto result = document.load_buffer(utf8.data(), utf8.size(), pugi::parse_default | pugi::parse_ws_pcdata_single,
                                           pugi::encoding_utf8);
  LineCounter lines(utf8);
  if (!result) throw XMLError(lines.lineAt(result.offset), result.description());
  const pugi::xml_node top = document.document_element();
  for (pugi::xml_node next = top.next_sibling(); next; next = next.next_sibling()) {
    if (next.type() == pugi::node_element) {
      throw XMLError(lines.lineAt(next.offset_debug()), "a second top element \"" + std::string(next.name()) + '"');
    }
  }
  return takeElement(top, lines, 1);
}

std::string writeXML(const XMLNode& element) {
  struct : pugi::xml_writer {
    void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
    std::string text;
  } writer;
  pugi::xml_document document;
  putElement(document, element);
  document.save(writer, "  ", pugi::format_indent | pugi::format_no_declaration, pugi::encoding_utf8);
  return writer.text;
}

std::string toUTF8(std::string_view modelText) {
  std::string utf8;
  utf8.reserve(modelText.size());
  for (const char character : modelText) {
    const auto byte = static_cast<unsigned char>(character);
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

std::optional<std::string> fromUTF8(std::string_view utf8) {
  std::string text;
  text.reserve(utf8.size());
  while (!utf8.empty()) {
    const auto code = takeCharacter(utf8);
    const auto character = code ? modelCharacter(*code) : std::nullopt;
    if (!character) return std::nullopt;
    text += *character;
  }
  return text;
}

}  // namespace zynscript
