// Composite-object files as a sequence of tokens, the same for both forms, and what turns tokens into bytes and back.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "files/CompositeFile.h"

struct COToken {
  // The codes are those of the binary form.
  enum Kind : std::uint32_t {
    composite,
    attribute,
    word,
    string,
    rightBracket,
    leftBracket,
    newline,
    endOfFile,
    error
  };

  Kind kind;
  std::string text = {};  // of a word or a string
};

class COLexer {
 public:
  explicit COLexer(std::string_view bytes) : rest_(bytes) {}
  static std::unique_ptr<COLexer> make(CompositeForm form, std::string_view bytes);
  virtual ~COLexer() = default;

  virtual COToken next() = 0;

  bool ok() const { return ok_; }
  bool isDamaged() const { return damaged_; }

 protected:
  COToken fail();  // the bytes make no token

  std::string_view rest_;
  bool ok_ = true;
  bool damaged_ = false;
};

// Nothing when one of the tokens has no form.
std::optional<std::string> makeBytes(const std::vector<COToken>& tokens, CompositeForm form);
