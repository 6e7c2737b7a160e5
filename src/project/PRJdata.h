// The project's title and description, and the serials of its notes and of the assembly that holds all geometry, as a
// stored project names them.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "model/PRJEntity.h"

struct ProjectRecord;

class PRJdata : public PRJEntity {
 public:
  PRJdata() = default;
  PRJdata(const char* title, const char* description);  // null: as a new one
  explicit PRJdata(const ProjectRecord& record);

  std::unique_ptr<PRJdata> clone() const { return std::make_unique<PRJdata>(*this); }  // under the same serial
  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

  const std::string& getTitle() const { return title_; }
  void setTitle(std::string_view title);  // cut to 80 characters, and on one line
  const std::string& getDescription() const { return description_; }
  const ZYNSerial& getNotesSerial() const { return notesSerial_; }
  const ZYNSerial& getRootSerial() const { return rootSerial_; }

 private:
  static constexpr std::size_t maxTitle = 80, maxDescription = 4001;

  // Until they are given, both are blanks.
  std::string title_ = std::string(maxTitle + 1, ' '), description_ = std::string(maxDescription, ' ');
  ZYNSerial notesSerial_, rootSerial_;
};
