// The species concentrations that the solver can carry, one a row: its name, its fluid, and whether it is active.
#pragma once

#include <cstddef>
#include <string>

#include "data/AttachmentProperty.h"
#include "data/StringProperty.h"
#include "data/TableProperty.h"

namespace zyndata {

// A concentration as the model has it.
struct ConcentrationEntry {
  unsigned number = 1;  // counted from 1; its row is the one before
  std::string name;
  bool active = false;
  Interface::IProperty* fluid = nullptr;
};

class ConcentrationsTableProperty : public TableProperty {
 public:
  ConcentrationsTableProperty(DataSet& owner, unsigned id);

  AttributeResolver* getAttributeResolver() const { return resolver_; }
  void resetState() override;  // the cells' too

  // Loads the entry's row, and makes the rows up to it.
  void fillRow(const ConcentrationEntry& entry);
  // Gives the entry what was changed in its row, and the old table what it was before. False: nothing.
  bool applyRow(ConcentrationEntry& entry, ConcentrationsTableProperty& old) const;
  std::size_t ensureRowFor(const ConcentrationEntry& entry);  // answers the number of rows

  // An active concentration that has a fluid cannot be left without one. To be called when rows were loaded or changed.
  void updateRowStates();
  void updateRowState(std::size_t row);

  // Null past the last row.
  StringProperty* getNameCell(std::size_t row) const { return getCell<StringProperty>(row, 0); }
  AttachmentProperty* getFluidCell(std::size_t row) const { return getCell<AttachmentProperty>(row, 1); }
  Switch* getActiveCell(std::size_t row) const { return getCell<Switch>(row, 2); }

 private:
  template <class Kind>
  Kind* getCell(std::size_t row, std::size_t column) const {
    const TableRow* cells = getRow(row);
    return cells ? static_cast<Kind*>((*cells)[column].get()) : nullptr;
  }

  AttributeResolver* resolver_;
};

}  // namespace zyndata
