// The exchange directory of a solution. The solver leaves one file there, of numbered entries in groups, with a row of
// values for each entry: as many as its group has entries. It is read in one walk:
//
//   for (bool found = exchange.firstGroup(size); found; found = exchange.nextGroup(size)) {
//     while (exchange.nextEntry(number, row)) ...
//   }
#pragma once

#include <optional>
#include <vector>

#include "solution/PDDirectory.h"
#include "solution/ResultFile.h"

class PDExchange : public PDDirectory {
 public:
  explicit PDExchange(bool readOnly = false) : PDDirectory("Exchange", readOnly) {}

  // False past the last group, which an empty one is, too. A file without groups gives the size -1.
  bool firstGroup(std::int32_t& size);
  bool nextGroup(std::int32_t& size);
  // False past the last entry of the group. A group of one entry has no row: it gives only the number, and false.
  bool nextEntry(std::int32_t& number, std::vector<std::uint32_t>& row);
  std::int32_t getEntryCount() const;  // in all groups

  void closeFiles() override;

 private:
  std::optional<ResultReader> openFile() const;
  bool enterGroup(std::int32_t& size);

  std::optional<ResultReader> reader_;
  std::vector<std::int32_t> groupSizes_, numbers_;
  std::size_t group_ = 0, entry_ = 0, row_ = 0;  // entry and row are those that come next
};
