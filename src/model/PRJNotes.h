// The user's notes on a model object, which owns them.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "model/PRJEntity.h"

namespace zyndata {
class NoteDataSet;
}

class PRJNotes : public PRJEntity {
 public:
  PRJNotes() = default;
  explicit PRJNotes(std::string_view text) : text_(text) {}
  PRJNotes(const EntityRecord& record, std::string_view text) : PRJEntity(record), text_(text) {}

  // The same text as notes of their own.
  std::unique_ptr<PRJNotes> duplicate() const { return std::make_unique<PRJNotes>(text_); }

  const std::string& getText() const { return text_; }
  void setText(std::string_view text) { text_ = text; }
  void appendText(std::string_view text) { text_ += text; }

  void accept(ZYNVisitor& visitor) override;

 private:
  std::string text_;
};

// Takes a changed note for its owner and leaves the previous text in the old data set. An empty text makes no notes.
void exchangeNotes(PRJEntity& owner, zyndata::NoteDataSet& next, zyndata::NoteDataSet& previous);
