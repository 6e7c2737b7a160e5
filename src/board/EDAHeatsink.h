// A heat sink of a board design. Its first child is its body, a heat sink with fins or pins or a plain block; a
// collapsed block among the others is the interface to what it cools.
#pragma once

#include "board/EDAObject.h"

class PRJSolidCuboid;
namespace zyndata {
class EDAHeatsinkDataSet;
}

class EDAHeatsink : public EDAObject<EDAHeatsink, EDAHeatsinkRecord, TypeCode::designHeatSink> {
 public:
  using EDAObject::EDAObject;

  uint32_t interfaceType = 0;  // given by 0 its material, 1 its resistance

  PRJTransfObj* getBody() const;         // null without one
  PRJSolidCuboid* getInterface() const;  // the same

  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& sink, Place& record, Copy copy) {
    copy(sink.interfaceType, record.interfaceType, 1);
  }

 private:
  void applyBody(zyndata::EDAHeatsinkDataSet& next, zyndata::EDAHeatsinkDataSet& previous,
                 zyndata::DataChangeRecord& record);
  void applyInterface(zyndata::EDAHeatsinkDataSet& next, zyndata::EDAHeatsinkDataSet& previous,
                      zyndata::DataChangeRecord& record);
};
