// The elements that scripts, the command log and messages between processes are made of.
//
// Inside the application texts are bytes as the model holds them (Windows-1252); only `readXML` and `writeXML` deal in
// UTF-8. Numbers are written in the shortest form that reads back exactly.
#pragma once

#include <charconv>
#include <cmath>
#include <concepts>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace zynscript {

// A value as it stands in an element.
template <class T>
std::string textOf(const T& value) {
  if constexpr (std::same_as<T, bool>) {
    return value ? "true" : "false";
  } else if constexpr (std::is_arithmetic_v<T>) {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
  } else {
    return std::string(std::string_view(value));
  }
}

// Reads the whole text; false leaves the value alone. What is infinite, out of range or "nan" is no number.
template <class T>
bool readValue(std::string_view text, T& value) {
  if constexpr (std::same_as<T, bool>) {
    if (text != "true" && text != "false") return false;
    value = text == "true";
  } else if constexpr (std::is_arithmetic_v<T>) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if constexpr (std::floating_point<T>) {
      if (!std::isfinite(number)) return false;
    }
    value = number;
  } else {
    value = text;
  }
  return true;
}

class XMLNode {
 public:
  struct Attribute {
    std::string name, text;
  };

  explicit XMLNode(std::string_view name, std::string_view text = {}) : text(text), name_(name) {}

  const std::string& getName() const { return name_; }
  const std::vector<Attribute>& getAttributes() const { return attributes_; }
  const std::vector<XMLNode>& getChildren() const { return children_; }
  // The first child of that name, or null.
  const XMLNode* getChild(std::string_view name) const;

  // Reads a text, a number or a bool. False when there is none: the value is then as before.
  template <class T>
  bool getAttribute(std::string_view name, T& value) const {
    const std::string* text = findAttribute(name);
    if (text && !readValue(*text, value))
      noteUnreadable(name, *text);
    else if (text)
      return true;
    return false;
  }
  template <class T>
  void addAttribute(std::string_view name, const T& value) {
    attributes_.push_back({std::string(name), textOf(value)});
  }

  // Answers the child in its place, where it stays until the next one is added.
  XMLNode& addChild(XMLNode child) { return children_.emplace_back(std::move(child)); }

  std::string text;
  unsigned line = 0;  // in the file that it came from

 private:
  const std::string* findAttribute(std::string_view name) const;
  void noteUnreadable(std::string_view name, std::string_view text) const;

  std::string name_;
  std::vector<Attribute> attributes_;
  std::vector<XMLNode> children_;
};

// While it lives, it collects what the elements read by this thread were asked for in vain.
class MissedLookups {
 public:
  MissedLookups();
  MissedLookups(const MissedLookups&) = delete;
  MissedLookups& operator=(const MissedLookups&) = delete;
  ~MissedLookups();

  std::vector<std::string> all;  // "no attribute \"new_name\""

 private:
  MissedLookups* before_;
};

struct XMLError : std::runtime_error {
  XMLError(unsigned line, const std::string& text) : std::runtime_error(text), line(line) {}
  unsigned line;
};

// The top element of a text. Throws XMLError, also for a character that the model cannot hold.
XMLNode readXML(std::string_view utf8);
std::string writeXML(const XMLNode& element);

// For what leaves the model otherwise, such as file names and printed texts.
std::string toUTF8(std::string_view modelText);
// Nothing when a character has no place in the model's texts or the bytes are no UTF-8.
std::optional<std::string> fromUTF8(std::string_view utf8);

}  // namespace zynscript
