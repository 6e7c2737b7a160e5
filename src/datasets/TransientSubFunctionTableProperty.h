// The table of the pieces that make up a function: the sub-functions of a transient attribute, the frequency bands of a
// control attribute. The data set that holds it adds the columns.
#pragma once

#include <cstddef>
#include <string_view>
#include <utility>
#include <vector>

#include "data/TableProperty.h"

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

  // Filling in the blank row of a function without pieces adds the first one.
  void modifyRow(std::size_t index) override;
  void deleteRow(std::size_t index) override;

 protected:
  bool hasBlankRow_ = false;  // the first, and none of the function's
  // Of an addition among the recorded changes: where its row stands when all of them are taken.
  std::size_t getFinalPlace(const RowChange& addition) const;
};

// The same with the pieces themselves, in the order of the rows, since a row shows less than its piece holds. The piece
// brings `void fillRow(const TableRow&, const Piece*)`, which leaves a blank row without values where there is none.
//
//   applyRowChanges(now.table, old.table, [&] { old.table.keepPieces(listPieces()); }, [&](const RowChange& change) {
//     if (change.operation == RowOperation::added) insert(change.index, now.table.getKeptPiece(change), *change.row);
//     ...
template <class Piece>
class PiecesTableProperty : public TransientSubFunctionTableProperty {
 public:
  using TransientSubFunctionTableProperty::TransientSubFunctionTableProperty;

  void loadPieces(std::vector<Piece> pieces) {  // for a sheet
    fill(std::move(pieces));
    hasBlankRow_ = pieces_.empty();
    if (hasBlankRow_) fillRow(createRow(), static_cast<const Piece*>(nullptr));
    keepsPrevious_ = false;
    setLoaded();
  }
  void keepPieces(std::vector<Piece> pieces) {  // in the previous data set, before its rows change
    fill(std::move(pieces));
    hasBlankRow_ = false;
    keepsPrevious_ = true;
  }
  const std::vector<Piece>& getPieces() const { return pieces_; }

  // The piece that an undo brings back with an added row. Null: a user has added it.
  const Piece* getKeptPiece(const RowChange& addition) const {
    const std::size_t place = keepsPrevious_ ? getFinalPlace(addition) : pieces_.size();
    return place < pieces_.size() ? &pieces_[place] : nullptr;
  }

 private:
  void fill(std::vector<Piece> pieces) {
    pieces_ = std::move(pieces);
    deleteAllRows();
    for (const Piece& piece : pieces_) fillRow(createRow(), &piece);
  }

  std::vector<Piece> pieces_;
  bool keepsPrevious_ = false;
};

}  // namespace zyndata
