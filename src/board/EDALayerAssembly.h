// The layers of a board, from its top down.
#pragma once

#include <vector>

#include "board/EDAObject.h"

class EDALayerAssembly : public EDAObject<EDALayerAssembly, EDALayerAssemblyRecord, TypeCode::designLayers> {
 public:
  using EDAObject::EDAObject;

  bool isEquispaced = true;

  std::vector<double>
  getLayerOffsets();  // from the top of the board to that of each layer; none without a board's body
  void takeChildrenFrom(EDAAssembly& source) override {
    EDAAssembly::takeChildrenFrom(source);
    setLightweight(false);
  }

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& layers, Place& record, Copy copy) {
    copy(layers.isEquispaced, record.isEquispaced);
  }
};
