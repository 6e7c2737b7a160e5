/*
 * Takes in title and description; a null text or an empty stored title leaves the blanks that the
 * members start with.
 */
#include "project/PRJdata.h"

#include <algorithm>
#include <ostream>

#include "model/ZYNVisitor.h"
#include "records/ProjectRecord.h"
#include "records/RecordText.h"

PRJdata::PRJdata(const char* title, const char* description) {
  if (title) setTitle(title);
  if (description) description_ = std::string_view(description).substr(0, maxDescription);
}

PRJdata::PRJdata(const ProjectRecord& record) : notesSerial_(record.notesSerial), rootSerial_(record.rootSerial) {
  if (const std::string_view title = textIn(record.title); !title.empty()) setTitle(title);
}

void PRJdata::setTitle(std::string_view title) {
  // Without a null character `find` gives the largest size, so the minimum leaves the limit of 80.
  title_ = title.substr(0, std::min(title.find('\0'), maxTitle));
  std::ranges::replace(title_, '\n', ' ');
}

void PRJdata::accept(ZYNVisitor& visitor) { visitor.visitPRJdata(*this); }

std::ostream& PRJdata::print(std::ostream& stream) const {
  return stream << title_ << '\n' << description_ << std::endl;
}
