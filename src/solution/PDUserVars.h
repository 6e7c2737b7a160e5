// The directory of a solution with the user variables: up to four items, known by their codes.
#pragma once

#include <array>
#include <optional>

#include "solution/PDDirectory.h"

struct UserVariableRecord {
  std::optional<char> item29;
  std::optional<std::array<float, 4>> item34;
  std::optional<float> item66;
  std::optional<std::array<float, 5>> item73;

  friend bool operator==(const UserVariableRecord&, const UserVariableRecord&) = default;
};

class PDUserVars : public PDDirectory {
 public:
  explicit PDUserVars(bool readOnly = false) : PDDirectory("uvardata", readOnly) {}

  void read(UserVariableRecord& record) const;  // what is not in the file keeps its value
  bool write(const UserVariableRecord& record);

 private:
  PDFile& file_ = add<PDFile>("userdata", true);
};
