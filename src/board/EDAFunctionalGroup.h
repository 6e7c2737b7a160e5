// A group of components that do something together on a board, such as its power supply.
#pragma once

#include "board/EDAObject.h"

class EDAFunctionalGroup : public EDAObject<EDAFunctionalGroup, EDAFunctionalGroupRecord, TypeCode::functionalGroup> {
 public:
  using EDAObject::EDAObject;

  std::string primaryText, secondaryText;
  uint32_t valueUnit = 0;
  double value = 0;  // in the base unit

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& group, Place& record, Copy copy) {
    copy(group.primaryText, record.primaryText);
    copy(group.secondaryText, record.secondaryText);
    copy(group.valueUnit, record.valueUnit);
    copy(group.value, record.value);
  }
};
