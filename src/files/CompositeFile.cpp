/*
 * Reads and writes item trees by way of tokens. For reading, the bytes of a file are gathered
 * whole, a lexer cuts them into tokens, and a recursive descent parser with one token of lookahead
 * builds the tree from them. For writing, the tree is flattened to tokens, and the file is opened
 * only once bytes could be made of them all. Grammar errors and failed writes go to the message
 * sink.
 */
#include "files/CompositeFile.h"

#include "base/ModelMessageSink.h"
#include "files/COTokens.h"
#include "files/OSFile.h"

namespace {

enum FileMessage { grammarError = 6, noForm = 7, notWritten = 10 };

void report(FileMessage number, const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, number, text.c_str());
}

// Reads items from tokens. What an item had when it broke off stays in the tree, and reading goes on with the token
// that was not expected.
class Parser {
 public:
  explicit Parser(COLexer& lexer) : lexer_(lexer) {}

  std::unique_ptr<COItem> readItem(int depth) {
    // An item one level too deep is not entered. Its token becomes an error that nothing advances
    // past, so each enclosing composite ends its loop on it and the recursion unwinds. Composite
    // and attribute are the two lowest kinds, hence the comparison.
    if (depth > COItem::maxDepth && look().kind <= COToken::attribute) {
      token_ = COToken{COToken::error};
      tooDeep_ = true;
    }
    switch (look().kind) {
      case COToken::composite:
        return readComposite(depth);
      case COToken::attribute:
        return readAttribute();
      case COToken::rightBracket:
        // Inside a composite this bracket ends the children; at depth 0 nothing is open that it
        // could close.
        damaged_ = damaged_ || depth == 0;
        break;
      case COToken::endOfFile:
        break;
      default:
        complain("unexpected token");
    }
    return nullptr;
  }

  bool isAtEnd() { return look().kind == COToken::endOfFile; }

  bool ok() const { return lexer_.ok() && !tooDeep_; }
  bool isDamaged() const { return damaged_ || lexer_.isDamaged() || !ok(); }

 private:
  const COToken& look() {
    if (!token_) token_ = lexer_.next();
    return *token_;
  }
  void advance() { token_.reset(); }

  void complain(const char* what) {
    report(grammarError, what);
    damaged_ = true;
  }

  // Takes the token when it is of the kind, else complains.
  bool take(COToken::Kind kind, const char* complaint) {
    const bool taken = look().kind == kind;
    taken ? advance() : complain(complaint);
    return taken;
  }

  bool takeName(COItem& item) {
    if (look().kind == COToken::word) item.setName(look().text);
    return take(COToken::word, "expected name");
  }

  std::unique_ptr<COItem> readAttribute() {
    auto attribute = std::make_unique<COAttribute>();
    advance();
    if (!takeName(*attribute)) return attribute;
    if (look().kind == COToken::word || look().kind == COToken::string) {
      attribute->setValue(look().text);
      advance();
    } else {
      // The token stays: in "Attribute A }" the attribute is kept without a value being set, and
      // the bracket still closes the composite around it.
      complain("expected string");
    }
    return attribute;
  }

  std::unique_ptr<COItem> readComposite(int depth) {
    auto composite = std::make_unique<COComposite>();
    advance();
    // With no bracket, "Composite A Attribute B 1" yields an empty A. B then becomes its sibling,
    // or stays unread if A is the root.
    if (!takeName(*composite) || !take(COToken::leftBracket, "expected left bracket")) return composite;
    while (std::unique_ptr<COItem> child = readItem(depth + 1)) composite->addChild(std::move(child));
    take(COToken::rightBracket, "expected attribute or right bracket");
    return composite;
  }

  COLexer& lexer_;
  std::optional<COToken> token_;
  bool tooDeep_ = false;
  bool damaged_ = false;
};

// False when the tree is too deep.
bool addTokens(const COItem& item, int depth, std::vector<COToken>& tokens) {
  // The parser has the same limit, so no tree is written that it would find too deep.
  if (depth > COItem::maxDepth) return false;
  if (const auto* attribute = dynamic_cast<const COAttribute*>(&item)) {
    const std::string& value = attribute->getValue();
    const COToken::Kind kind = value.find(' ') == std::string::npos ? COToken::word : COToken::string;
    tokens.insert(tokens.end(),
                  {{COToken::attribute}, {COToken::word, item.getName()}, {kind, value}, {COToken::newline}});
    return true;
  }
  tokens.insert(tokens.end(), {{COToken::composite},
                               {COToken::word, item.getName()},
                               {COToken::newline},
                               {COToken::leftBracket},
                               {COToken::newline}});
  for (const auto& child : item.children()) {
    if (!addTokens(*child, depth + 1, tokens)) return false;
  }
  tokens.insert(tokens.end(), {{COToken::rightBracket}, {COToken::newline}});
  return true;
}

}  // namespace

CompositeFile readCompositeText(std::string_view text, CompositeForm form) {
  const std::unique_ptr<COLexer> lexer = COLexer::make(form, text);
  Parser parser(*lexer);
  CompositeFile file;
  file.root = parser.readItem(0);
  // Asked before isAtEnd, which may fetch one more token: bytes after the root that make none
  // count as damage, but leave ok as it is.
  file.ok = parser.ok();
  file.damaged = !parser.isAtEnd() || parser.isDamaged();
  return file;
}

CompositeFile readCompositeFile(const std::string& path, CompositeForm form) {
  OSFile file(path);
  // A missing file is no damage, but one that exists and cannot be opened is.
  if (!file.open(FileMode::read, form == CompositeForm::text)) return {nullptr, false, file.exists()};
  std::string text;
  for (int c = file.getChar(); c >= 0; c = file.getChar()) text += static_cast<char>(c);
  // The loop also ends when reading fails. What came before is still parsed, but the result is
  // then not ok.
  const bool whole = file.isEndOfFile();
  CompositeFile result = readCompositeText(text, form);
  result.ok = result.ok && whole;
  result.damaged = result.damaged || !whole;
  return result;
}

std::optional<std::string> makeCompositeText(const COItem* root, CompositeForm form) {
  std::vector<COToken> tokens;
  if (root && !addTokens(*root, 0, tokens)) return std::nullopt;
  return makeBytes(tokens, form);
}

bool writeCompositeFile(const COItem* root, const std::string& path, CompositeForm form) {
  OSFile file(path);
  // Made before the file is opened, so that a refused tree leaves the old content alone.
  const std::optional<std::string> text = makeCompositeText(root, form);
  if (!text) {
    report(noForm, file.getName());
    return false;
  }
  const bool written = file.open(FileMode::write) && file.putString(*text) && file.close();
  if (!written) report(notWritten, file.getName());
  return written;
}
