// The table of the pieces that make up a function: the sub-functions of a transient attribute, the frequency bands of a
// control attribute. The data set that holds it adds the columns.
#pragma once

#include <string>
#include <string_view>

#include "data/RowTable.h"
#include "zynssv/ZYNSerial.h"

namespace zyndata {

class TransientSubFunctionTableProperty : public TableProperty {
 public:
  TransientSubFunctionTableProperty(DataSet& owner, unsigned id, std::string_view name = "subFunctionTable")
      : TableProperty(owner, id, name) {
    setRowsCountAsContent(false);
    setIncompleteRowsAllowed(true);
    setTableFlag(true);
    thirdTableOption_ = true;
  }
};

// The same with the pieces themselves, since a row shows less than its piece holds. The piece brings `void
// fillRow(const TableRow&, const Piece*)`, which leaves a blank row without values where there is none, and `readRow`.
template <class Piece>
class PiecesTableProperty : public RowTable<Piece, TransientSubFunctionTableProperty> {
 public:
  template <class... More>
  PiecesTableProperty(DataSet& owner, unsigned id, More&&... more)
      : RowTable<Piece, TransientSubFunctionTableProperty>(owner, id, std::forward<More>(more)...) {
    this->offersBlankRow_ = true;
  }

  void show(const TableRow& cells, const Piece& piece) const override { fillRow(cells, &piece); }
  void showBlank(const TableRow& cells) const override { fillRow(cells, static_cast<const Piece*>(nullptr)); }
  void read(const TableRow& cells, Piece& piece) const override { readRow(cells, piece); }
  std::string getRowKey(std::size_t index) const override {
    const auto& pieces = this->getFilled();
    return index < pieces.size() ? nameKey(keyOf(pieces[index])) : std::string();
  }

 private:
  static std::string nameKey(unsigned key) { return std::to_string(key); }
  static std::string nameKey(const ZYNSerial& serial) { return serial.makeString(); }
};

}  // namespace zyndata
