// Edits a positioned object through its data set, as the host does.
#pragma once

#include <memory>

#include "data/DataChangeRecord.h"
#include "model/PRJTransfObj.h"

// Gives the data set to the object and answers the one that undoes it.
template <class Set>
std::unique_ptr<Set> applyTo(PRJTransfObj& object, Set& next, zyndata::AttributeResolver* resolver = nullptr,
                             zyndata::DataChangeRecord* changes = nullptr) {
  auto previous = std::make_unique<Set>(resolver);
  zyndata::DataChangeRecord record;
  object.applyDataSet(next, *previous, changes ? *changes : record);
  return previous;
}

template <class Set, class Edit>
std::unique_ptr<Set> edit(PRJTransfObj& object, Edit edit, zyndata::AttributeResolver* resolver = nullptr,
                          zyndata::DataChangeRecord* changes = nullptr) {
  Set next(resolver);
  object.fillDataSet(next);
  edit(next);
  return applyTo(object, next, resolver, changes);
}
