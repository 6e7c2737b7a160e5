#include "files/COTokens.h"

#include <algorithm>

#include "files/Text.h"

namespace {

constexpr std::string_view whiteSpace = " \t\n\v\f\r";

// --- Text

COToken tokenOfWord(std::string_view word) {
  if (compareNoCase(word, "Composite") == 0) return {COToken::composite};
  if (compareNoCase(word, "Attribute") == 0) return {COToken::attribute};
  if (word == "{") return {COToken::leftBracket};
  if (word == "}") return {COToken::rightBracket};
  return {COToken::word, std::string(word)};
}

class TextLexer : public COLexer {
 public:
  using COLexer::COLexer;

  COToken next() override {
    rest_.remove_prefix(std::min(rest_.find_first_not_of(whiteSpace), rest_.size()));
    if (rest_.empty()) return {COToken::endOfFile};
    const bool quoted = rest_[0] == '"';
    if (quoted) rest_.remove_prefix(1);
    const std::size_t end = quoted ? rest_.find('"') : std::min(rest_.find_first_of(whiteSpace), rest_.size());
    const std::string_view word = rest_.substr(0, end);
    if (word.find('\0') != word.npos) return fail();
    if (end == rest_.npos) {
      damaged_ = true;
      rest_ = {};
      return {COToken::endOfFile};
    }
    rest_.remove_prefix(end + quoted);
    return quoted ? COToken{COToken::word, std::string(word)} : tokenOfWord(word);
  }
};

bool needsQuotes(const std::string& text) {
  return text.empty() || text.find_first_of(whiteSpace) != text.npos || tokenOfWord(text).kind != COToken::word;
}

std::optional<std::string> makeText(const std::vector<COToken>& tokens) {
  std::string text;
  int depth = 0;
  const auto onNewLine = [&](const char* word) { text.append(2 * depth, ' ').append(word); };
  for (const COToken& token : tokens) {
    switch (token.kind) {
      case COToken::composite:
        onNewLine("Composite");
        break;
      case COToken::attribute:
        onNewLine("Attribute");
        break;
      case COToken::leftBracket:
        onNewLine("{"), ++depth;
        break;
      case COToken::rightBracket:
        --depth, onNewLine("}");
        break;
      case COToken::newline:
        text += '\n';
        break;
      default:
        if (const bool quoted = needsQuotes(token.text); !quoted && token.text[0] != '"') {
          text += ' ' + token.text;
        } else if (quoted && token.text.find('"') == std::string::npos) {
          text += " \"" + token.text + '"';
        } else {
          return std::nullopt;
        }
    }
  }
  return text;
}

// --- Binary: codes and lengths in four bytes, the most significant first; the bytes of texts are scrambled.

constexpr std::size_t maxTextLength = 255;

// Files that exist can only be read with this very key.
std::string scramble(std::string_view text) {
  std::string result(text);
  for (std::size_t i = 0; i < result.size(); ++i) result[i] ^= static_cast<char>(0x5a + 37 * i);
  return result;
}

std::string bytesOf(std::uint32_t value) {
  return {static_cast<char>(value >> 24), static_cast<char>(value >> 16), static_cast<char>(value >> 8),
          static_cast<char>(value)};
}

class BinaryLexer : public COLexer {
 public:
  using COLexer::COLexer;

  COToken next() override {
    if (rest_.empty()) return {COToken::endOfFile};
    const std::optional<std::uint32_t> kind = takeNumber();
    if (!kind || *kind >= COToken::newline) return fail();
    if (*kind != COToken::word && *kind != COToken::string) return {COToken::Kind(*kind)};
    const std::optional<std::uint32_t> length = takeNumber();
    if (!length) return {COToken::error};
    if (*length > std::min(maxTextLength, rest_.size())) return fail();
    const std::string_view text = rest_.substr(0, *length);
    rest_.remove_prefix(*length);
    return {COToken::Kind(*kind), scramble(text)};
  }

 private:
  std::optional<std::uint32_t> takeNumber() {
    if (rest_.size() < 4) return std::nullopt;
    std::uint32_t value = 0;
    for (int i = 0; i < 4; ++i) value = value << 8 | static_cast<unsigned char>(rest_[i]);
    rest_.remove_prefix(4);
    return value;
  }
};

std::optional<std::string> makeBinary(const std::vector<COToken>& tokens) {
  std::string bytes;
  for (const COToken& token : tokens) {
    if (token.kind == COToken::newline) continue;
    bytes += bytesOf(token.kind);
    if (token.kind != COToken::word && token.kind != COToken::string) continue;
    if (token.text.size() > maxTextLength) return std::nullopt;
    bytes += bytesOf(static_cast<std::uint32_t>(token.text.size())) + scramble(token.text);
  }
  return bytes;
}

}  // namespace

std::unique_ptr<COLexer> COLexer::make(CompositeForm form, std::string_view bytes) {
  if (form == CompositeForm::text) return std::make_unique<TextLexer>(bytes);
  return std::make_unique<BinaryLexer>(bytes);
}

COToken COLexer::fail() {
  ok_ = false;
  return {COToken::error};
}

std::optional<std::string> makeBytes(const std::vector<COToken>& tokens, CompositeForm form) {
  return form == CompositeForm::text ? makeText(tokens) : makeBinary(tokens);
}
