// The elements that scripts, the command log and messages between processes are made of.
//
// Inside the application texts are bytes as the model holds them (Windows-1252); only `readXML` and `writeXML` deal in
// UTF-8, and paths, which may have any name. Numbers are written in the shortest form that reads back exactly.
#pragma once

#include <charconv>
#include <cmath>
#include <concepts>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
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

// The texts of a table; each row has a `text`.
template <class Rows>
std::vector<std::string> textsOf(const Rows& rows) {
  std::vector<std::string> texts;
  for (const auto& row : rows) texts.emplace_back(row.text);
  return texts;
}

class XMLNode {
 public:
  struct Attribute {
    std::string name, text;
    bool isUTF8 = false;  // a path that has other characters than texts of the model
  };

  explicit XMLNode(std::string_view name, std::string_view text = {}) : name_(name), text_(text) {}

  const std::string& getName() const { return name_; }
  // Whoever reads an element asks for what it knows, by name. What nobody asks for was not understood.
  const std::string& getText() const;
  // The first child of that name, or null.
  const XMLNode* getChild(std::string_view name) const;
  // The children of these names, in document order.
  std::vector<const XMLNode*> getChildren(std::initializer_list<std::string_view> names) const;

  // Reads a text, a number or a bool. False when there is none: the value is then as before.
  template <class T>
  bool getAttribute(std::string_view name, T& value) const {
    const Attribute* const attribute = findAttribute(name);
    if (attribute && !attribute->isUTF8 && readValue(attribute->text, value)) return true;
    if (attribute) noteUnreadable(*attribute, std::same_as<T, bool> ? "true, false" : "");
    return false;
  }
  // Said of an attribute whose text is a choice. One that is none of these counts as not understood, unless it is
  // absent or empty.
  void expectOneOf(std::string_view name, const std::vector<std::string>& choices) const;
  bool getPath(std::string_view name, std::string& utf8) const;
  // Said of an element that is kept, or passed on, as it stands: nothing in it is unknown.
  void takeWhole() const;

  // All there is, for those that only show or pass on elements.
  const std::vector<Attribute>& getAttributes() const { return attributes_; }
  const std::vector<XMLNode>& getChildren() const { return children_; }

  template <class T>
  void addAttribute(std::string_view name, const T& value) {
    attributes_.push_back({std::string(name), textOf(value)});
  }
  void addPath(std::string_view name, std::string_view utf8);

  // Answers the child in its place, where it stays until the next one is added.
  XMLNode& addChild(XMLNode child) { return children_.emplace_back(std::move(child)); }
  void addText(std::string_view text) { text_ += text; }

  unsigned line = 0;  // in the file that it came from

 private:
  friend class Lookups;

  const Attribute* findAttribute(std::string_view name) const;
  void noteUnreadable(const Attribute& attribute, const std::string& possible) const;

  std::string name_, text_;
  std::vector<Attribute> attributes_;
  std::vector<XMLNode> children_;
};

// While it lives, it records what the elements read by this thread are asked for. So whoever wrote them can be told
// what is missing and what was not understood, and no reader lists its words a second time.
class Lookups {
 public:
  Lookups();
  Lookups(const Lookups&) = delete;
  Lookups& operator=(const Lookups&) = delete;
  ~Lookups();

  // What was asked for in vain: "no attribute \"new_name\"".
  const std::vector<std::string>& getMissing() const { return missing_; }
  // What the element and those in it have that nobody asked for, or that is not the value asked for.
  std::vector<std::string> findUnknown(const XMLNode& element) const;

 private:
  friend class XMLNode;
  friend class OptionalLookups;

  struct Asked {
    std::vector<std::string> attributes, children;
    bool text = false, whole = false;
  };
  void addUnknown(const XMLNode& element, std::vector<std::string>& unknown) const;

  std::unordered_map<const XMLNode*, Asked> asked_;  // also the children that were found, even if asked for nothing
  std::vector<std::string> missing_, unreadable_;
  bool isOptional_ = false;
  Lookups* before_;
};

// While it lives, what is asked for may be absent.
class OptionalLookups {
 public:
  OptionalLookups();
  OptionalLookups(const OptionalLookups&) = delete;
  OptionalLookups& operator=(const OptionalLookups&) = delete;
  ~OptionalLookups();

 private:
  Lookups* lookups_;
  bool before_ = false;
};

struct XMLError : std::runtime_error {
  XMLError(unsigned line, const std::string& text) : std::runtime_error(text), line(line) {}
  unsigned line;
};

// The top element of a text. Throws XMLError, also for a character that the model cannot hold. In a script, an
// attribute may have one: it can be a path.
XMLNode readXML(std::string_view utf8, bool isScript = false);
std::string writeXML(const XMLNode& element);

// For what leaves the model otherwise, such as file names and printed texts.
std::string toUTF8(std::string_view modelText);
// Nothing when a character has no place in the model's texts or the bytes are no UTF-8.
std::optional<std::string> fromUTF8(std::string_view utf8);
// A path as a text of the model, to be read by people: "?" stands for what has no place there. As in elements, a path
// that is no UTF-8 is taken for such a text.
std::string shownPath(std::string_view utf8);

}  // namespace zynscript
